using System.Numerics;
using Engine;
using TOWN;

namespace Game.Tests;

public sealed class Nudges : PlayerFixture
{
    [Theory]
    [InlineData("[101,35],[102,40]", "[101,35],[102,40],[7,12]")]
    [InlineData("x[1,2,9] [oops,3][4][1,5][6,7", "[1,5],[7,12]")]
    [InlineData("", "[7,12]")]
    public void Rests_are_kept_in_minutes_of_play_and_what_is_unreadable_is_dropped(string stored, string saved)
    {
        var nudges = new SceneObject { Active = false }.Add<ActionTownNudge>();
        Preferences.Set(ActionTownNudge.CoolTimesKey, stored);
        Me.play_time.value = 10;
        nudges.Load();
        nudges.SetCoolTime(new() { id = 7, time = 179 });
        Assert.Equal(saved, Preferences.Text(ActionTownNudge.CoolTimesKey));
    }

    [Fact]
    public void Another_wording_of_a_reminder_rests_with_it()
    {
        var nudges = new SceneObject { Active = false }.Add<ActionTownNudge>();
        GameDatabase.Instance.nudges = [new() { id = 1, tutorial = [8, 0] }, new() { id = 2, tutorial = [8, 0] }, new() { id = 3, tutorial = [9, 0] }];
        nudges.SetCoolTime(GameDatabase.Instance.nudges[0]);
        Assert.Equal([1, 2], nudges.cool_times.Keys.Order());
    }

    [Theory]
    [InlineData(640, -900, 640, 160)]
    [InlineData(3040, 860, 1120, 460)]
    [InlineData(-4160, 360, 160, 360)]
    [InlineData(1600, 760, 1120, 560)]
    [InlineData(973.3f, 1026.6f, 740, 560)]
    public void An_indicator_stands_where_the_way_to_its_marker_crosses_the_track(float x, float y,
        float atX, float atY)
    {
        var place = NudgeMarker.OnTrack(new(x, y), new(1280, 720), inset: 160);
        Assert.InRange(Vector2.Distance(new(atX, atY), place!.Value), 0, .1f);
    }
}
