using Engine;

namespace Sunmere;

/// <summary>A player is named as in "player Ben joins", or by a neighbour's name.</summary>
static class FriendSteps
{
    static IEnumerable<SceneObject> CardsOf(string name) =>
        from label in Sight.Find(new(name, Quoted: true))
        where label.Name == "txt_name"
        select label.Object.GetInParents<UIWidgetHelper>()!.Object;

    [Step("on the card of _ tap _")]
    static void TapOnCard(string name, string button) => Step.Play($"tap {Card(name).Name}/{button}");

    [Step("on the card of _ expect _")]
    static void ExpectOnCard(string name, string part) => Step.Play($"expect {Card(name).Name}/{part}");

    static SceneObject Card(string name)
    {
        Step.Play($"expect \"{name}\"");
        return CardsOf(name).FirstOrDefault() ?? throw new Refusal($"{name} has no card");
    }

    [Step("type the code of _")]
    static void TypeCode(string name)
    {
        string code = name == "me" ? GameSparksContents.Instance.auth.private_tag
            : (string)OtherPlayerSteps.Joined(name).Ask("ACCOUNT_DETAIL")["private_tag"]!;
        Step.Play($"type \"{code.ToLowerInvariant()}\"");
    }

    /// <summary>He joins, and takes that name in the game.</summary>
    [Step("player _ settles")]
    static void Settle(string name)
    {
        Step.Play($"player {name} joins");
        OtherPlayerSteps.Joined(name).Ask("USER_CHANGE_NAME", new { name });
    }

    [Step("player _ becomes my friend")]
    static void Befriend(string name)
    {
        Settle(name);
        OtherPlayerSteps.Joined(name)
            .Ask("FRIEND_INVITE", new { _target = GameSparksContents.Instance.auth.private_tag });
    }

    [Step("follow achievement _")]
    static void FollowAchievement(int id) =>
        TOWN.UIWidgetMission.Follow(GameDatabase.Instance.achievements.Find(row => row.id == id)!.subjects[0]);

    [Step("load the letters")]
    static void LoadLetters()
    {
        GameSparksContents.Instance.social.Load_Heart();
        Step.Play("wait 1s");
    }

    /// <summary>How many have come is up to the neighbours.</summary>
    [Step("collect the hearts of all letters")]
    static void CollectHearts()
    {
        int due = AssetHelper.GetCount(KZMType.Heart) + GameSparksContents.Instance.social.Waiting.Sum(letter => letter.count);
        Step.Play("tap town_gift_heart/btn_collect");
        Step.Play($"expect {due} hearts");
    }

    /// <summary>The player's game asks once a day what the neighbours have done.</summary>
    [Step("look in for _ days")]
    static void LookIn(int days)
    {
        for (int day = 0; day < days; day++)
        {
            Step.Play("skip 24h");
            Step.Play("hear the news");
        }
    }

    [Step("hear the news")]
    static void HearNews()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
        Step.Play("wait 1s");
    }
}
