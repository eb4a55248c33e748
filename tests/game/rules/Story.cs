using Engine;
using TOWN;
using static CHAPTER_BEHAVIOUR;

namespace Game.Tests;

/// <summary>Which rows of the story are due. Each row here unlocks the widget of its own id.</summary>
public sealed class Story : PlayerFixture
{
    const int FirstMission = 160001;

    readonly Chapter _story = new SceneObject { Active = false }.Add<Chapter>();

    public Story() => new SceneObject().Add<USER.Archive>();

    public override void Dispose()
    {
        GameDatabase.Instance.chapter = _shipped;
        ChapterHelper.Build();
        base.Dispose();
    }

    readonly List<ChapterData> _shipped = GameDatabase.Instance.chapter;

    static ChapterData Row(int id, Action<ChapterData>? change = null)
    {
        var row = new ChapterData { id = id, behaviour = WIDGET_ACTIVE, target = id, time = -1, map = 999 };
        change?.Invoke(row);
        return row;
    }

    static void Write(params ChapterData[] rows)
    {
        GameDatabase.Instance.chapter = [.. rows];
        ChapterHelper.Build();
    }

    [Fact]
    public void Who_has_a_post_in_one_town_does_not_hover_over_the_sea_of_the_other()
    {
        Me.info.rank = 38;
        SceneTown.map_id = Maps.CoralHill;
        var mao = new SceneObject("mao").Add(new NPCMao { ID = 20901, model = new SceneObject("figure") });
        mao.Init();
        Assert.False(mao.model.Active);
    }

    [Fact]
    public void A_row_that_waits_holds_up_its_own_chapter_and_no_other()
    {
        Write(Row(10001), Row(10002, row => row.map = 1), Row(10003),
            Row(20001, row => row.front = 10002),
            Row(30001, row => row.max_rank = 1), Row(30002), Row(30003, row => row.rank = 2),
            Row(40001, row => row.version = 3));
        _story.Advance();
        Assert.Equal([10001, 30002], Me.widget.list);

        Me.info.Rank = 2;
        Assert.False(_story.HasNext());
        SceneTown.map_id = 1;
        Assert.True(_story.HasNext());
        _story.Advance();
        Assert.Equal([10001, 30002, 10002, 10003, 20001, 30003], Me.widget.list);
    }

    [Fact]
    public void A_map_opens_also_for_whoever_has_no_state_of_it_yet()
    {
        Write(Row(10001, row => (row.behaviour, row.target) = (MAP_OPEN, Maps.CoralHill)));
        _story.Advance();
        Assert.True(Maps.IsOpen(Maps.CoralHill));
    }

    [Fact]
    public void A_mission_that_was_given_before_holds_its_chapter_until_its_reward()
    {
        Write(new() { id = 10001, behaviour = MISSION, target = FirstMission, time = -1 }, Row(10002));
        Me.mission.Add(FirstMission);
        _story.Advance();
        Assert.Empty(Me.widget.list);
        Assert.False(_story.HasNext());

        ChapterHelper.CompleteMission(FirstMission);
        _story.Advance();
        Assert.Equal([10002], Me.widget.list);
    }
}
