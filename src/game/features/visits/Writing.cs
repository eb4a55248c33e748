using Engine;
using QelJSON.Convert;

namespace TOWN;

/// <summary>A field for a few words to another player (the template MessageField). It counts its letters.</summary>
public class UIMessageField : Component
{
    public const int Limit = TextRules.LongestEntry;

    public InputField input = null!;
    public Label size = null!;

    /// <summary>Hears every change, also those that code makes.</summary>
    [Runtime] public Action? onChange;

    /// <summary>What its reader will see.</summary>
    public string Text
    {
        get => TextRules.Seen(input.Text);
        set
        {
            input.Text = value;
            OnTyped();
        }
    }

    public void OnTyped()
    {
        size.Text = $"{input.Length}/{Limit}";
        onChange?.Invoke();
    }

    /// <summary>Whether the text may be sent or kept. If not, the player is shown why.</summary>
    public bool CheckInput()
    {
        string text = Text;
        if (text == "") input.Object.ShakeSideways();
        return text != "" && Fits(text) && IsDecent(text);
    }

    public static bool Fits(string text)
    {
        if (text.Length > Limit) UIToast.Message(Localization.Format("559 At most {0} characters.", Limit));
        return text.Length <= Limit;
    }

    public static bool IsDecent(string text) => !SlangFilter.IsContainWithToastMessage(text, isMessage: true);
}

/// <summary>
/// Ready words for one purpose: up to three that the player has kept on this machine, and a block of presets.
/// </summary>
/// <param name="Block">The thousands of the presets' ids.</param>
public sealed record Phrases(string Key, int Block)
{
    const int MostKept = 3, BlockSize = 1000;

    public static readonly Phrases ForPosts = new("PROMOTION_AUTO_WRITE_CLIP_KEY", 1);
    public static readonly Phrases ForScores = new("LIKE_SEND_AUTO_WRITE_CLIP_KEY", 2);
    public static readonly Phrases ForEntries = new("GUEST_BOOK_AUTO_WRITE_CLIP_KEY", 2);
    public static readonly Phrases ForClans = new("CLAN_PROMOTION_CLIP_KEY", 5);
    public static readonly Phrases ForComments = new("GUEST_BOOK_AUTO_WRITE_COMMENT_CLIP_KEY", 3);

    /// <param name="Number">The position of a kept one, or the id of a preset.</param>
    public sealed record Phrase(string Text, int Number)
    {
        public bool IsKept => Number < MostKept;
        public int Macro => IsKept ? GameSparksGuestBook.FreeText : Number;
    }

    List<string> Kept
    {
        get => JsonConverter.ToObject<List<string>>(Preferences.Text(Key, "[]")) ?? [];
        set => Preferences.Set(Key, JsonConverter.ToJSON(value));
    }

    /// <summary>The kept ones, the last first; then the presets.</summary>
    public IEnumerable<Phrase> All => Kept.Select((text, index) => new Phrase(text, index)).Reverse()
        .Concat(GameDatabase.Instance.sentense.Where(row => row.id / BlockSize == Block)
            .Select(row => new Phrase(row.script, row.id)));

    public void Keep(string text)
    {
        bool fits = Kept.Count < MostKept;
        if (fits) Kept = [.. Kept, text];
        UIToast.Message(Localization.Get(fits ? "680 Saved." : "681 Only 3 can be saved."));
    }

    public void Forget(Phrase phrase)
    {
        Kept = [.. Kept.Where((_, index) => index != phrase.Number)];
        UIToast.Message(Localization.Get("682 Removed."));
    }
}

/// <summary>The window in which a ready phrase is picked (the template PhrasePanel).</summary>
public class UIPhrasePanel : Component
{
    public ReuseGrid grid = null!;

    Phrases phrases = Phrases.ForEntries;
    Action<Phrases.Phrase>? picked;

    public bool IsOpen => Object.Active;

    TypedList<Phrases.Phrase> Rows => field ??= new(grid, (row, phrase) =>
        row.SetText("txt_value", phrase.Text).SetActive("wdg_clip", phrase.IsKept));

    public void Open(Phrases offered, Action<Phrases.Phrase> onPicked)
    {
        phrases = offered;
        picked = onPicked;
        Object.Active = true;
        Rows.Show(phrases.All);
    }

    public void OnCloseAutoWrite() => Object.Active = false;
    public void OnAutoWrite(SceneObject row) => picked!(Rows.ItemOf(row));

    public void OnRemoveClip(SceneObject row)
    {
        Pointer.Renew(row);
        phrases.Forget(Rows.ItemOf(row));
        Rows.Show(phrases.All);
    }
}
