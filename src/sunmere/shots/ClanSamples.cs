namespace Sunmere;

static class ClanSamples
{
    /// <summary>Steps that share no factor with the tables' lengths, so that each row meets many of the others.</summary>
    [Sample("clan_marks")]
    static void Marks()
    {
        const int Shown = 120;
        var tables = GameDatabase.Instance;
        var marks = Enumerable.Range(0, Shown).Select(number => new List<int>
        {
            tables.club_mark_style[number % tables.club_mark_style.Count].id,
            tables.club_mark_symbol[number * 5 % tables.club_mark_symbol.Count].id,
            tables.club_mark_pattern[number * 7 / 3 % tables.club_mark_pattern.Count].id,
            number * 11 / 2 % tables.club_mark_color.Count,
        });
        var popup = UIPopupRoot.Instance.Open("clan_marks")!;
        popup.GetWidgetHelper().Get<UIRepeater>("wdg_marks").Show(marks, (cell, mark) => cell.SetClanMark("wdg_clan_mark", mark));
    }
}
