using AzureClient;

// What visitors think of the town that is visited.
public partial class GameSparksVisit
{
    /// <summary>Votes by grade, five stars first.</summary>
    public static readonly int[] like_count = new int[Grades.Count], like_count_data = new int[Grades.Count];
    /// <summary>The grade that the player has given this town.</summary>
    public static int like_index = Grades.None;
    public static bool IsLoadLike;
    /// <summary>The player may still give this town a score.</summary>
    public static bool IsLikeSendable;
    public static long like_score;

    public static float GetLike() => Grades.Average(like_count_data);
    public static int GetLikeCount() => Grades.Votes(like_count_data);

    /// <param name="again">The visit has been noted already.</param>
    /// <param name="gone">The owner has deleted his account meanwhile.</param>
    public void VISIT_LOAD_LIKE2(Action? @event = null, bool again = false, Action? gone = null)
    {
        var request = new LogEventRequest().SetEventKey("VISIT_LOAD_LIKE2").SetEventAttribute("visitorId", Me)
            .SetEventAttribute("ownerId", data.id).SetEventAttribute("type", (int)state);
        LoadLike(request, leavesTrace: !again && state != STATE.PROMOTION, reply =>
        {
            IsLikeSendable = !reply.GetBooleanOrDefault("giveScore", true);
            like_score = reply.GetLongOrDefault("score");
            follow_count = reply.GetInt("followerCount") ?? follow_count;
            @event?.Invoke();
            GameEvent.onProfileManagerUpdate.OnNext(data.id);
        }, gone);
    }

    static void LoadLike(LogEventRequest request, bool leavesTrace, Action<AZData> loaded, Action? gone = null)
    {
        if (!NetworkHelper.Available()) return;
        string owner = data.id;
        request.Send(reply =>
        {
            if (leavesTrace) VISIT_REGISTER_VISITER(owner);
            if (owner != data.id) return;
            if (reply.ErrorWord() == "gone") gone?.Invoke();
            if (reply.HasErrors) return;
            var answer = reply.ScriptData ?? new();
            IsLoadLike = true;
            ReadGrades(answer);
            loaded(answer);
        });
    }

    static void ReadGrades(AZData reply)
    {
        Grades.Read(reply, "likes", like_count);
        Grades.Read(reply, "likes_data", like_count_data);
        like_index = reply.GetIntOrDefault("my_like", Grades.None);
    }

    static void VISIT_REGISTER_VISITER(string owner)
    {
        if (!NetworkHelper.Available()) return;
        new LogEventRequest().SetEventKey("VISIT_REGISTER_VISITER").SetEventAttribute("ID", owner)
            .SetEventAttribute("TOKEN", Me).Send(null);
    }
}

/// <summary>The votes for a town: a count for each grade, from five stars (0) down to one (4).</summary>
public static class Grades
{
    public const int Count = FriendRules.MostStars, None = -1;

    public static int StarsOf(int grade) => grade == None ? 0 : Count - grade;
    public static int Votes(int[] counts) => counts.Sum(count => Math.Max(0, count));

    /// <summary>Five votes of one star weigh on every town that has any.</summary>
    public static float Average(int[] counts)
    {
        int stars = counts.Select((count, grade) => Math.Max(0, count) * StarsOf(grade)).Sum();
        return stars == 0 ? 0 : (stars + Count) / (float)(Votes(counts) + Count);
    }

    /// <summary>What a list lacks stays as it is.</summary>
    public static void Read(AZData? reply, string key, int[] counts) =>
        (reply?.GetIntList(key) ?? []).Take(Count).ToArray().CopyTo(counts, 0);
}
