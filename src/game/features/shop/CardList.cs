using Engine;

namespace TOWN;

/// <summary>How a list answers its search field.</summary>
/// <param name="Shortest">A shorter text changes nothing.</param>
/// <param name="KeepsHits">An emptied field changes nothing either.</param>
/// <param name="ShortEnds">A text that is too short ends the search instead.</param>
public sealed record SearchRule(
    bool ExactCase = false, bool Trims = false, int Shortest = SearchRule.MIN_LENGTH, bool KeepsHits = false,
    bool ShortEnds = false)
{
    public const int MIN_LENGTH = 2, MAX_LENGTH = 20;

    /// <summary>The shards, the special storage and the reform.</summary>
    public static readonly SearchRule AsTyped = new();
    /// <summary>The building shop, the stored buildings and the work center's desk.</summary>
    public static readonly SearchRule Trimmed = new(Trims: true);
    public static readonly SearchRule Book = new(Trims: true, ShortEnds: true);
    public static readonly SearchRule Older = new(ExactCase: true, KeepsHits: true);
    public static readonly SearchRule OlderSpecial = new(ExactCase: true, Shortest: 1);

    public enum SEARCH_INPUT_TYPE { EMPTY, TOO_LONG, TOO_SHORT, NOT_CHANGED, GOOD }

    public SEARCH_INPUT_TYPE InputCheck(string? input, string prev_input) =>
        string.IsNullOrEmpty(input) ? SEARCH_INPUT_TYPE.EMPTY
        : input.Length > MAX_LENGTH ? SEARCH_INPUT_TYPE.TOO_LONG
        : Letters(input) < Shortest ? SEARCH_INPUT_TYPE.TOO_SHORT
        : input == prev_input ? SEARCH_INPUT_TYPE.NOT_CHANGED
        : SEARCH_INPUT_TYPE.GOOD;

    /// <summary>A Korean syllable is a word already.</summary>
    static int Letters(string input) => input.Sum(static letter => letter is >= '가' and <= '힣' ? MIN_LENGTH : 1);

    public bool Contains(string item_name, string input) =>
        item_name.Contains(input, ExactCase ? StringComparison.Ordinal : StringComparison.OrdinalIgnoreCase);

    /// <summary>What is searched for after the field has become <paramref name="typed"/>; "" for nothing.</summary>
    public string Next(string typed, string searched)
    {
        string input = Trims ? typed.Trim() : typed;
        return InputCheck(input, searched) switch
        {
            SEARCH_INPUT_TYPE.GOOD => input,
            SEARCH_INPUT_TYPE.EMPTY when !KeepsHits => "",
            SEARCH_INPUT_TYPE.TOO_SHORT when ShortEnds => "",
            _ => searched,
        };
    }
}

/// <summary>
/// The cards of a page of the shop or the storage, with its search field (the templates CardWell and ListTools). A card
/// is named after its id. Only cards in view are painted.
/// </summary>
public sealed class CardList<T>(ReuseGrid grid, InputField search_input, Action<UIWidgetHelper, T> paint)
{
    readonly HashSet<int> accent_id_list = [];
    /// <summary>By id, since the cards were last sorted. One that is no longer new, say, keeps its place until then.</summary>
    readonly Dictionary<int, long> _values = [];
    List<T> _all = [];

    public required Func<T, int> Id { get; init; }
    public required Func<T, string> Name { get; init; }
    /// <summary>Cards stand by rising value, then by rising id, then as they were given.</summary>
    public required Func<T, long> Value { get; init; }
    public required SearchRule Rule { get; init; }
    /// <summary>The cards that follow so many sorted ones, whatever is searched for.</summary>
    public Func<int, IEnumerable<T>>? Padding { get; init; }
    /// <summary>Whether a text is found, for a page that searches through more than it has listed.</summary>
    public Func<string, bool>? Has { get; init; }
    /// <summary>The key of what stands in place of the cards while there are none. If a search is why, that is said instead.</summary>
    public string? Nothing { get; init; }

    public string search_text { get; private set; } = "";
    public bool isSearch => search_text != "";

    /// <summary>What is listed, in its order.</summary>
    public IReadOnlyList<T> datas => Cards.Items;

    TypedList<T> Cards => field ??= new(grid, (card, item) =>
    {
        card.Object.Name = $"{Id(item)}";
        paint(card, item);
    });

    /// <summary>Lists these from the top, and forgets which cards were new.</summary>
    /// <param name="first">An id that goes before all others this time.</param>
    public void Show(IEnumerable<T> items, int first = 0)
    {
        _all = [.. items];
        accent_id_list.Clear();
        _values.Clear();
        Cards.Show(Arranged(first));
    }

    /// <summary>Lists these, and stays where the player has scrolled to. No card that was there leaves its place among the others.</summary>
    public void Update(IEnumerable<T> items)
    {
        _all = [.. items];
        Cards.Update(Arranged());
    }

    /// <summary>After <see cref="Value"/> has changed.</summary>
    public void Sort()
    {
        _values.Clear();
        Cards.Show(Arranged());
    }

    /// <summary>Paints the same cards again.</summary>
    public void Refresh() => Cards.Refresh();

    /// <summary>Follows the search field. False when its text changes nothing.</summary>
    public bool OnSearch()
    {
        string next = Rule.Next(search_input.Seen, search_text);
        // Half a syllable may stand in no name though the whole one does.
        if (next == search_text || search_input.IsComposing && !Finds(next)) return false;
        search_text = next;
        Sort();
        return true;
    }

    bool Finds(string text) => Has?.Invoke(text) ?? _all.Exists(item => Rule.Contains(Name(item), text));

    /// <summary>Empties the field; the list follows when it is next shown.</summary>
    public void SearchClean()
    {
        search_text = "";
        search_input.Text = "";
    }

    /// <summary>Searches as if this had been typed.</summary>
    public void SearchFor(string text)
    {
        search_input.Text = text;
        OnSearch();
    }

    /// <summary>
    /// Whether a card bears the mark "new": one that was unseen keeps it until the list is shown anew.
    /// </summary>
    public bool IsAccent(int id, bool unseen)
    {
        if (unseen && accent_id_list.Add(id)) UIWidgetBuilding.badge_update = true;
        return accent_id_list.Contains(id);
    }

    public T ItemOf(SceneObject inCard) => Cards.ItemOf(inCard);
    public int IdOf(SceneObject inCard) => Id(ItemOf(inCard));

    /// <summary>Scrolls to the first card of this id; null when there is none.</summary>
    public SceneObject? ScrollTo(int id) => Cards.ScrollTo(item => Id(item) == id);

    public void ActiveDragScrollView(bool active) => grid.Scroll.Enabled = active;

    long ValueOf(T item) => _values.TryGetValue(Id(item), out long known) ? known : _values[Id(item)] = Value(item);

    List<T> Arranged(int first = 0)
    {
        if (Nothing != null) Cards.SayWhyEmpty(isSearch ? "shop.not_found" : Nothing);
        var found = _all.Where(item => Rule.Contains(Name(item), search_text)).OrderBy(ValueOf).ThenBy(Id).ToList();
        if (found.FindIndex(item => Id(item) == first) is > 0 and var index)
        {
            found.Insert(0, found[index]);
            found.RemoveAt(index + 1);
        }
        return [.. found, .. Padding?.Invoke(found.Count) ?? []];
    }
}
