import { describe, expect, it } from 'vitest';
import { PersonDisplayNameFormatter } from './format/person-name';
import { filterList } from './search';

describe('a person is called', () => {
  it.each([
    ['Dr.', false, 'Dr. Anna Berg'],
    ['Dr.', true, 'Berg, Anna, Dr.'],
    ['MdB', false, 'Anna Berg, MdB'],
    ['M.Sc.', false, 'Anna Berg, M.Sc.'],
    ['jr.', false, 'Anna Berg jr.'],
    [' ', false, 'Anna Berg'],
  ])('with the title "%s", last name first: %s', (title, lastNameFirst, expected) => {
    expect(PersonDisplayNameFormatter.getDisplay('Anna', 'Berg', title, lastNameFirst)).toBe(expected);
  });

  it('by something else without a name', () => {
    const { getPersonDisplay } = PersonDisplayNameFormatter;
    const people = [{ id: 3, personAddress: { email: 'a@b' } }, { id: 3, abbreviation: 'AB' }, { id: 3 }];
    expect(people.map((person) => getPersonDisplay(person))).toEqual(['a@b', 'AB', '3']);
  });
});

describe('a list is searched', () => {
  const people = [
    'Miriam Yılmaz',
    'Sofia Marković',
    'Maria Kovic',
    'Störungsannahme',
    'Łukasz Groß',
    'Kaethe Sørensen',
    'Büroelektrik Weber',
  ];
  const search = (term: string, max?: number) => filterList(people, term, [(name) => [name]], max);

  it.each([
    ['', people],
    ['mar', ['Sofia Marković', 'Maria Kovic']],
    ['stor', ['Störungsannahme']],
    ['annahme', ['Störungsannahme']],
    ['sof mark', ['Sofia Marković']],
    ['sof x', []],
    ['-', people],
    ['YILMAZ', ['Miriam Yılmaz']],
    ['lukasz GROSS', ['Łukasz Groß']],
    ['Groß', ['Łukasz Groß']],
    ['stoer', ['Störungsannahme']],
    ['Käthe soerensen', ['Kaethe Sørensen']],
    ['elektr', ['Büroelektrik Weber']],
    ['bueroelektrik w', ['Büroelektrik Weber']],
    [`${'mar '.repeat(250)}nobody`, ['Sofia Marković', 'Maria Kovic']],
  ])('for "%s"', (term, expected) => {
    expect(search(term).filteredList).toEqual(expected);
  });

  it('and says when it is longer than shown', () => {
    expect([search('ma', 3).haveMore, search('ma', 2).haveMore, search('', 3).haveMore]).toEqual([
      false,
      true,
      true,
    ]);
  });
});
