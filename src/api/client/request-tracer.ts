/** Notes where requests come from; costs time, so only development builds switch it on. */
export const ApiRequestTracer = {
  logRequestStackTraces: false,

  apiRequestStackTrace(): string | undefined {
    return ApiRequestTracer.logRequestStackTraces ? new Error('Requested here').stack : undefined;
  },
};
