using System.Numerics;

namespace Engine.Tests;

/// <summary>Buttons, switches, sliders, text fields and lists in the player's hands.</summary>
public class Controls
{
    static T Control<T>(Stage stage, string name, float x = 0, float y = 0, int size = 100) where T : Component, new() => stage.Put(name, x, y, size).Add<T>();

    [Fact]
    public void Buttons_click_once_and_not_when_they_cannot_be_used()
    {
        var stage = new Stage();
        var button = Control<Button>(stage, "button");
        int clicks = 0;
        button.Click.Add(() => { clicks++; stage.Root.Find("button")!.Send("OnClick"); });      // a click inside a click is none
        stage.Play("tap 0,0");
        button.Interactive = false;
        stage.Play("tap 0,0");
        Assert.Equal((1, ButtonState.Disabled, true), (clicks, button.State, button.Get<Widget>()!.Grey));
        button.Interactive = true;
        stage.Play("down 49,0 | wait 10");         // on its edge, from which it shrinks
        Assert.True(button.State == ButtonState.Pressed && MathF.Abs(button.Object.Scale.X - .94f) < 1e-3f);
        stage.Play("up | wait 20");
        Assert.True(clicks == 2 && MathF.Abs(button.Object.Scale.X - 1) < 1e-3f);
    }

    [Fact]
    public void Toggles_of_a_group_switch_each_other_off_and_tell_of_every_change()
    {
        var stage = new Stage();
        var told = new List<string>();
        var toggles = Enumerable.Range(0, 3).Select(i =>
        {
            var toggle = Control<Toggle>(stage, $"{i}", i * 110);
            toggle.Group = 1;
            toggle.Change.Add(() => told.Add($"{i}{(toggle.Value ? "on" : "off")}"));
            return toggle;
        }).ToArray();
        toggles[0].Set(true, notify: false);
        stage.Play("tap 110,0 | tap 110,0");        // the second click finds it on, and one stays on
        toggles[2].Value = true;
        Assert.Equal("0off 1on 1off 2on", string.Join(' ', told));
    }

    [Fact]
    public void Sliders_follow_the_pointer_in_steps()
    {
        var stage = new Stage();
        var slider = Control<Slider>(stage, "slider", 0, 0, 200);
        slider.Steps = 5;
        slider.Set(0, notify: false);
        var told = new List<float>();
        slider.Change.Add(() => told.Add(Slider.Current == slider ? slider.Value : -1));
        stage.Play("down -100,0 | move -45,0 | move 10,0 | move 300,0 | up");
        Assert.Equal([.25f, .5f, 1], told);
        // One that comes up under a double click keeps its value.
        slider.Object.Active = false;
        stage.Play("wait 60 | tap 0,0");
        slider.Object.Active = true;
        stage.Play("tap 0,0");
        Assert.Equal(1, slider.Value);
    }

    [Fact]
    public void The_thumb_of_a_slider_keeps_its_share_when_the_window_stretches_it()
    {
        var slider = Control<Slider>(new Stage(), "slider", 0, 0, 200);
        slider.Thumb = new SceneObject("thumb", slider.Object);
        slider.Value = .75f;
        slider.Get<Widget>()!.Width = 400;
        Assert.Equal(100, slider.Thumb.Position.X);
    }

    [Theory]
    [InlineData("type ab | type c", "abc")]
    [InlineData("type abc | key Left | key Back | type x", "axc")]
    [InlineData("type abc | key Home | key Delete | key End | type d", "bcd")]
    [InlineData("type abc | key A^ | key X^ | type - | key V^ | key V^", "-abcabc")]
    [InlineData("type abc | key Left+ | key Left+ | type x", "ax")]
    [InlineData("type ab, cd | wait 60 | tap 0,0 | tap 0,0 | type x", "ab, x")]      // a double click marks the word
    [InlineData("type ab, cd | wait 60 | tap 0,0 | down 0,0 | move -199,0 | wait 2 | up | type x", "x")]       // and a drag after a click what it passes
    [InlineData("type 12345678 | key Home | type xyz", "xy12345678")]      // no more than ten characters
    [InlineData("type a😀 | key Back | type b", "ab")]
    [InlineData("type a👩‍👧b | key Left | key Left | type c | key Delete | type 👩‍👧👩‍👧", "ac👩‍👧b")]      // several joined to one
    [InlineData("compose ㅇ | compose 유 | type 유 | compose 나", "유")]      // what is being composed does not count yet
    [InlineData("compose 유 | key Back | compose | type x", "x")]          // the input method has the key
    [InlineData("type 유 | compose 나 | tap 300,0 | type 나", "유나")]      // a click elsewhere keeps the last syllable, once
    [InlineData("type \u1112\u1161\u11ab\u1100\u1173\u11af\v\u1102\u1161", "한글 나")]      // from a Mac's file name, with a line break of slides
    [InlineData("method 나 | tap 0,300 | method | hands 나 | tap 0,0 | key End | method 하 | method | hands 하", "나하")]       // a click elsewhere: handed over late,
    [InlineData("method 나 | tap 0,300 | tap 0,0 | key End | method 하나 | tap 0,300 | tap 0,0 | key End | method 가하나 | method 하나 | method | hands 가", "나하가")]     // or forgotten
    [InlineData("method 녕 | leave | method 하 | method | hands 하", "녕하")]         // a look at another window
    [InlineData("method 안 | method | ctrl | method 녕 | method | hands 녕", "안녕")]
    [InlineData("method ㅇ | method | wait 10 | ctrl", "")]        // taken back before
    public void Text_fields_take_what_is_typed(string script, string text)
    {
        var stage = new Stage();
        var field = Control<InputField>(stage, "field", 0, 0, 400);
        field.Label = new SceneObject("label", field.Object).Add(new Label { Width = 400, Height = 30 });
        field.MaxLength = 10;
        var away = Control<InputField>(stage, "field", 0, 300);
        stage.Play("tap 0,0 | " + script);
        Assert.Equal(text, field.Text);
        Assert.Equal("", away.Text);
    }

    [Fact]
    public void Tab_goes_to_the_next_text_field_that_can_be_clicked()
    {
        var stage = new Stage();
        var fields = Enumerable.Range(0, 3).Select(i => Control<InputField>(stage, $"{i}", 0, i * 100, 80)).ToArray();
        Control<Button>(stage, "cover", 0, 100, 80);
        stage.Play("tap 0,0 | type name | key Tab | type phrase | key Tab | type x | key Tab+ | type y");
        Assert.Equal("x||y", string.Join('|', fields.Select(field => field.Text)));
    }

    [Fact]
    public void Text_fields_show_what_is_composed_and_put_the_caret_where_the_mouse_clicks()
    {
        var stage = new Stage();
        var field = Control<InputField>(stage, "field", 0, 0, 400);
        var label = field.Label = new SceneObject("label", field.Object).Add(new Label { Width = 400, Height = 30 });
        int changes = 0;
        field.Change.Add(() => changes++);
        stage.Play("tap 0,0 | type abcd | compose 유");
        Assert.Equal(("abcd유", 5, 2), (label.Text, field.Length, changes));
        stage.Play("compose | type 유");
        float second = label.PlaceOf(2).X;
        stage.Play($"tap {second + 1},0 | type -");
        Assert.Equal("ab-cd유", field.Text);
        field.Text = "by code";
        Assert.Equal(6, changes);
        Window.Clipboard = "Mia\r\n";       // a table's cell, as it is copied
        stage.Play("key A^ | key V^ | type -");
        Assert.Equal("Mia-", field.Text);
        (label.Fit, label.Height, field.Text) = (Fit.Wrap, 60, "ab\n\ncd");
        stage.Play("tap 190,20 | type -");
        Assert.Equal("ab-\n\ncd", field.Text);
        field.Text = "ab\n";
        stage.Play("wait 30 | tap 190,10 | type -");
        Assert.Equal("ab-\n", field.Text);
    }

    static (ScrollView View, ReuseGrid List) List(Stage stage, int rows)
    {
        var holder = stage.Put("holder", 0, 0, 200);
        var scroll = new SceneObject("scroll", holder).Add(new Panel { Clip = true, Width = 200, Height = 200 }).Object;
        scroll.Add<HitArea>();
        var view = scroll.Add<ScrollView>();
        var list = new SceneObject("list", scroll) { Position = new(0, 100, 0) }.Add(new Widget { Pivot = new(.5f, 1) }).Object.Add<ReuseGrid>();
        var row = stage.Put("row", 0, 0, 50, list.Object);
        row.Get<Widget>()!.Width = 200;
        (list.Template, list.Cell) = (row, new(200, 50));
        list.Init(rows, static (_, _) => { });
        stage.Frames();
        return (view, list);
    }

    [Fact]
    public void Lists_scroll_on_spring_back_and_keep_few_rows()
    {
        var stage = new Stage();
        var (view, list) = List(stage, 10000);
        Assert.InRange(list.Live.Count, 4, 5);

        stage.Play("down 0,-50 | move 0,-20 | move 0,20 | move 0,60 | up");
        float released = view.Object.Position.Y;
        stage.Frames(5);
        Assert.True(view.Object.Position.Y > released + 10, "momentum");
        Assert.DoesNotContain("row.click", stage.Diary);
        stage.Frames(300);
        Assert.False(list.Live.ContainsKey(0));

        list.BringIntoView(9999);
        Assert.True(list.Live.ContainsKey(9999));
        view.ResetPosition();
        stage.Play("down 0,50 | move 0,20 | move 0,-40 | up | wait 120");
        Assert.True(MathF.Abs(view.Object.Position.Y) < .6f, $"pulled too far, it springs back: {view.Object.Position.Y}");
        stage.Play(string.Join(" | ", Enumerable.Repeat("wheel 1", 60)));
        Assert.True(MathF.Abs(view.Object.Position.Y) < 150, $"a free wheel drives it out of its window: {view.Object.Position.Y}");
        view.StopScroll();      // a click does so, too, wherever the list has just got to
        stage.Play("wheel 1 | wait 120");
        Assert.True(MathF.Abs(view.Object.Position.Y) < .6f, $"it stays beyond its end: {view.Object.Position.Y}");

        // What code does everywhere: back to the start, with no momentum left.
        stage.Play("wheel -3 | wait 3");
        (view.Object.Position, view.Panel.ClipOffset) = (Vector3.Zero, Vector2.Zero);
        if (view.Get<Spring>() is { } spring) spring.Enabled = false;
        stage.Frames(20);
        Assert.Equal((Vector3.Zero, Vector2.Zero), (view.Object.Position, view.Panel.ClipOffset));
    }

    /// <summary>A trackpad tells apart which way fingers push.</summary>
    [Theory]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void Fingers_push_sideways_what_lies_in_a_row(bool horizontal, bool moves)
    {
        var stage = new Stage();
        var panel = stage.Put("scroll", 0, 0).Add(new Panel { Clip = true, Width = 200, Height = 200 });
        var view = panel.Object.Add(new ScrollView { Horizontal = horizontal, Vertical = !horizontal });
        new SceneObject("content", panel.Object).Add(new Widget { Width = 900, Height = 900 });
        stage.Play("move 0,0");
        float before = view.Object.Position.X;
        Input.Feed(new(InputKind.Wheel, Across: 1));
        stage.Frames(30);
        Assert.Equal(moves, view.Object.Position.X < before - 20);
    }

    [Fact]
    public void A_text_at_its_end_fills_the_room_when_the_window_grows()
    {
        var panel = new SceneObject("scroll", new Stage().Root).Add(new Panel { Clip = true, Width = 200, Height = 200 });
        var view = panel.Object.Add<ScrollView>();
        new SceneObject("text", panel.Object).Add(new Widget { Width = 200, Height = 600 });
        World.Step();
        view.SetDragAmount(0, 1);
        panel.Height = 500;
        World.Step();
        Assert.Equal(panel.ClipRect.Y0, view.Bounds.Y0);
    }

    [Fact]
    public void A_list_springs_back_when_the_row_under_the_finger_is_gone()
    {
        var stage = new Stage();
        var (view, _) = List(stage, 10);
        stage.Play("down 0,50 | move 0,20 | move 0,-40");
        Pointer.Ui.Mouse.Pressed!.DestroyNow();
        stage.Play("up | wait 120");
        Assert.Equal(0, view.Object.Position.Y, .6f);
    }

    [Fact]
    public void Lists_that_fit_stay_and_their_rows_can_be_clicked()
    {
        var stage = new Stage();
        var (view, _) = List(stage, 3);
        stage.Play("down 0,75 | move 0,60 | move 0,10 | up | tap 0,75");
        Assert.Equal(0, view.Object.Position.Y);
        Assert.Equal("0.click", stage.Diary[^1]);
    }

    [Fact]
    public void A_list_reaches_its_end_also_where_a_column_has_made_it_lower_since()
    {
        var stage = new Stage();
        var (view, list) = List(stage, 10);
        view.Panel.Height = 100;
        list.Object.Position = new(0, 50, 0);
        stage.Frames();
        view.SetDragAmount(0, 1);
        Assert.Equal(50 - 10 * 50, view.Panel.ClipRect.Y0, .5f);
    }

    [Fact]
    public void A_bar_moves_the_list_and_the_list_the_bar()
    {
        var stage = new Stage();
        var (view, _) = List(stage, 100);
        view.StopScroll();
        var bar = new SceneObject("bar", stage.Root).Add(new Widget { Width = 10, Height = 200 }).Object.Add<ScrollBar>();
        bar.Vertical = true;
        view.VerticalScrollBar = bar;
        bar.Change.Add(() => view.SetDragAmount(0, bar.Value, updateScrollbars: false));
        bar.Value = .5f;
        Assert.Equal(.5f * (100 * 50 - 200), view.Object.Position.Y, .5f);
        view.MoveRelative(new(0, 240));
        Assert.Equal(.55f, bar.Value, .01f);

        // A list that becomes lower takes its thumb along.
        var thumb = new SceneObject("thumb", bar.Object).Add(new Widget { Width = 10 });
        bar.Thumb = thumb.Object;
        view.ResetPosition();
        view.Panel.Height = bar.Get<Widget>()!.Height = 100;
        stage.Frames(2);
        Assert.InRange(thumb.Object.Position.Y + thumb.Rect.Y1, 45, 50);
    }

    [Fact]
    public void An_item_is_carried_to_what_lies_under_it_and_returns()
    {
        var stage = new Stage();
        var item = Control<Load>(stage, "item");
        item.Hold = .1f;
        stage.Put("target", 200, 0);
        stage.Play("down 0,0 | wait 10");
        Assert.True(item.Carried);
        stage.Play("move 200,0");
        Assert.Equal(new(200, 0, 0), item.Object.Position);
        stage.Play("up | wait 30");
        Assert.Contains("target.got-item", stage.Diary);
        Assert.True(item.Object.Position.Length() < .1f);
        // When another window takes the focus, it is put back.
        stage.Play("down 0,0 | wait 10 | move 200,0 | away | wait 30");
        Assert.True(item.Object.Position.Length() < .1f);
        Assert.Equal(["target", null], item.Surfaces);
    }

    sealed class Load : DragItem
    {
        public readonly List<string?> Surfaces = [];

        protected override void OnDragDropRelease(SceneObject? surface)
        {
            Surfaces.Add(surface?.Name);
            base.OnDragDropRelease(surface);
        }
    }

    [Fact]
    public void A_few_items_wrap_around_to_make_a_long_list()
    {
        var stage = new Stage();
        var scroll = new SceneObject("scroll", stage.Root).Add(new Panel { Clip = true, Width = 200, Height = 100 }).Object;
        scroll.Add<HitArea>();
        var view = scroll.Add<ScrollView>();
        (view.Horizontal, view.Vertical) = (true, false);
        var shown = new Dictionary<string, int>();
        var wrap = new SceneObject("wrap", scroll) { Active = false }.Add(new WrapContent { ItemSize = 100, MaxIndex = 9 });
        for (int i = 0; i < 5; i++) stage.Put($"{i}", i * 10, 0, 90, wrap.Object);
        wrap.OnInitializeItem = (item, _, index) => shown[item.Name] = index;
        wrap.Object.Active = true;
        stage.Frames();
        Assert.Equal([0, 1, 2, 3, 4], shown.OrderBy(s => s.Key).Select(s => s.Value));
        for (int i = 0; i < 70; i++) view.MoveRelative(new(-10, 0));
        Assert.Equal([5, 6, 7, 8, 9], shown.Values.Order());
        Assert.True(wrap.Object.Find("2")!.Active && !wrap.Object.Find("0")!.Active, "what cannot be seen is switched off");
    }
}
