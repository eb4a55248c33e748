using Engine;
using R3;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>
/// The books that the wild player keeps. What is his stays his in everything he does, on visits and trips and when a season ends; after
/// a start he finds it as he has left it, and after a kill as it was at some moment since the last save.
/// </summary>
static partial class Fiddler
{
    /// <summary>Of the island's folder: what he expects to find. Without them he takes it as it is.</summary>
    public const string TrailFile = "wild-trail", LeftFile = "wild-left";

    const int LongestTrail = 300, Recent = 20;
    /// <summary>Seconds. Changes wait for the finger to rest before they are saved.</summary>
    const float SurelySaved = 1;

    static readonly Queue<Books> Trodden = [];
    static readonly Queue<Holdings> Lately = [];

    static Books? _audited;
    static Archive? _heard;
    static double _unsaved;
    /// <summary>The reward window's contents, and what he must have by now.</summary>
    static string _shown = "";
    static Dictionary<int, int> _promised = [];

    /// <summary>After each of his actions.</summary>
    static void KeepBooks()
    {
        if (_heard != Archive.Instance)
        {
            _heard = Archive.Instance;
            _heard.pre_sendrequest.Subscribe(static _ => Tread());
        }
        var now = Tread();
        var before = _audited ?? now;
        _audited = now;
        if (before.Losses(now).ToList() is [_, ..] losses && !now.HasGained(before))
            throw new Refusal($"he has lost\n  {string.Join("\n  ", losses)}");
    }

    static Books Tread()
    {
        if (GameSparksContents.Instance.save.queue.Count > 0 || Archive.Instance.HasChanged) _unsaved = Time.Now;
        // What has been saved is found again, and nothing older.
        else if (Time.Now - _unsaved > SurelySaved) Trodden.Clear();
        var holdings = Holdings.Now();
        var now = Books.Now(holdings, Due(holdings));
        Lately.Enqueue(holdings);
        if (Lately.Count > Recent) Lately.Dequeue();
        Trodden.Enqueue(now);
        if (Trodden.Count > LongestTrail) Trodden.Dequeue();
        return now;
    }

    /// <summary>What a reward window shows and he has not got yet.</summary>
    static int Due(Holdings now)
    {
        var rewards = RewardsOnShow();
        if (Told(rewards) != _shown)
        {
            _shown = Told(rewards);
            _promised = rewards.Where(static reward => IsCounted(reward.id)).GroupBy(static reward => reward.id).ToDictionary(
                static alike => alike.Key, alike => alike.Sum(reward => reward.count)
                    + Lately.Append(now).Min(then => then.Counts.GetValueOrDefault(alike.Key)));
        }
        return _promised.Sum(promise => Math.Max(0, promise.Value - now.Counts.GetValueOrDefault(promise.Key)));
    }

    /// <summary>What has just opened is a sample.</summary>
    static void ExpectNothing() => (_shown, _promised) = (Told(RewardsOnShow()), []);

    // What comes by mail is in the mailbox already.
    static IReadOnlyList<Item> RewardsOnShow() => UIPopupRoot.Instance.items.Where(static popup => popup.Active && !popup.Name.EndsWith("_mail"))
        .Select(static popup => popup.Get<UIPopupReward>()).FirstOrDefault(static window => window != null)?.Rewards ?? [];

    static string Told(IEnumerable<Item> rewards) => string.Join(' ', rewards.Select(static reward => $"{reward.id}x{reward.count}"));

    static bool IsCounted(int id) => Holdings.HasCounter(id)
        || (KZMType)IDHelper.GetType(id) is KZMType.Recipe or KZMType.Material or KZMType.Crop or KZMType.Shard or KZMType.Buff;

    static void LeaveTrail()
    {
        Tread();
        Write(TrailFile, Trodden.Select(static books => $"{books}"));
    }

    /// <summary>For when he quits, and the game has time to save.</summary>
    static void LeaveNote()
    {
        Step.Play("note holdings");
        Write(LeftFile, []);
        Trodden.Clear();
        LeaveTrail();
    }

    static void CompareWithLast()
    {
        if (Storage.Load(LeftFile) != null) Step.Play("expect holdings as noted");
        if (Read(TrailFile) is not [_, ..] lines) return;
        var now = Books.Now(Holdings.Now());
        var nearest = lines.Select(Books.Read).Select(books => books.Differences(now).ToList()).MinBy(static differences => differences.Count)!;
        if (nearest.Count > 0) throw new Refusal($"since the last start there is\n  {string.Join("\n  ", nearest)}");
    }
}
