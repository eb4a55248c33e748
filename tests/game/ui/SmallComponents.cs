using System.Numerics;
using Engine;
using R3;
using TOWN;

namespace Game.Tests;

/// <summary>The small components that layouts may carry, each put to its one use.</summary>
public sealed class SmallComponents : PlayerFixture
{
    static readonly Color Red = new(1, 0, 0), Blue = new(0, 0, 1);

    sealed class Ear : Component
    {
        public string Heard = "";
        void OnCompleteTime(int id) => Heard += id;
        void Touched(SceneObject[] pair) => Heard += $"+{pair[1].Name}";
        void Left(SceneObject[] pair) => Heard += $"-{pair[1].Name}";
        void Yes() => Heard += "yes";
        void No() => Heard += "no";
    }

    static SceneObject Node(string name = "node", SceneObject? parent = null) => new(name, parent ?? UIPosition.Instance.pivot);
    static T Put<T>(string name = "node", SceneObject? parent = null) where T : Component, new() => Node(name, parent).Add<T>();

    static void Wait(float seconds)
    {
        for (int frame = 0; frame < seconds * 60; frame++) World.Step();
    }

    static void Escape()
    {
        Input.Feed(new(InputKind.KeyDown, Code: (int)Key.Escape));
        World.Step();
        Input.Feed(new(InputKind.KeyUp, Code: (int)Key.Escape));
    }

    static readonly Dictionary<string, Action> Uses = new()
    {
        ["a held button repeats, in its pressed colours, until it is let go"] = () =>
        {
            var label = Put<Label>();
            var outline = label.Object.Add(new UILabelEffect { mEffectColor = Blue });
            var button = label.Object.Add(new UIButton2 { effect_2_pressed = Red });
            int repeats = 0;
            button.onPress.Add(() => repeats++);
            button.Object.Send("OnPress", true);
            Wait(.7f);
            Assert.Equal(Red, outline.mEffectColor);
            button.Object.Send("OnPress", false);
            Wait(.7f);
            Assert.Equal((3, Blue), (repeats, outline.mEffectColor));
        },
        ["a payment calls back only when the purse suffices"] = () =>
        {
            var ear = new SceneObject("buyer").Add<Ear>();
            var payment = UIPopupRoot.Instance.Find("payment")!.Get<UIPopupPayment>()!;
            foreach (int purse in new[] { 12_344, 12_345 })
            {
                payment.Coin("A palm", 12_345, purse, ear.Object, "Yes");
                ear.Heard += payment.Object.GetWidgetHelper().Get<Label>("txt_coin").Text;
                payment.OnOk();
            }
            Assert.Equal(("[ff0000]12,345[ffde26]12,345yes", false), (ear.Heard, payment.Object.Active));
        },
        ["a carried item runs its handlers and goes back to its place"] = () =>
        {
            var handle = Put<Widget>();
            handle.Size = new(100);
            handle.Object.Position = new(300, 300, 0);
            handle.Object.Add<HitArea>();
            var item = handle.Object.Add(new UINpcItem { Hold = 0 });
            string heard = "";
            item.onDragStart.Add(() => heard += "up ");
            item.onDragEnd.Add(() => heard += $"down at {MathF.Round(handle.Object.Position.X)}");
            Wait(.1f);
            var from = handle.Canvas!.MiddleOf(handle);
            var to = from + new Vector2(200, 0);
            InputEvent[] drag =
                [new(InputKind.Move, from), new(InputKind.Down, from), new(InputKind.Move, to), new(InputKind.Up, to)];
            foreach (var step in drag)
            {
                Input.Feed(step);
                Wait(.1f);
            }
            Wait(.5f);
            Assert.Equal(("up down at 500", 300), (heard, MathF.Round(handle.Object.Position.X)));
        },
        ["a row of cards jumps to the end of its list, and goes round from there"] = () =>
        {
            var view = Put<Panel>();
            (view.Size, view.Clip) = (new(200, 100), true);
            var scroll = view.Object.Add(new ScrollView { Horizontal = true, Vertical = false });
            var row = Node("row", view.Object).Add(new UIShopBuildWrapContent { ItemSize = 100, MaxIndex = 9 });
            foreach (string card in (string[])["a", "b", "c", "d"]) Node(card, row.Object);
            var shown = new Dictionary<string, int>();
            row.@event = (card, index) => shown[card.Name] = index;
            row.SortBasedOnScrollMovement();
            Wait(.1f);
            Assert.Equal([0, 1, 2, 3], shown.Values);
            row.ShortcutsSetting(0, 100, 0, isOnePage: false, isEnd: true, max: 1000, count: 10);
            Assert.Equal([6, 7, 8, 9], shown.Values);
            scroll.MoveRelative(new(-500, 0));
            Assert.Equal([6, 7, 8, 5], shown.Values);
        },
        ["an icon shows what the running event pays"] = () =>
        {
            var prize = GameDatabase.Instance.event_upgradablebuildings.Find(step => step.group == 2)!;
            EventManager.Instace.list = [new() { id = prize.event_id, type = EventManager.EVENT.UPGRADABLE, rank = 0, begin = long.MinValue, end = long.MaxValue }];
            var icon = Put<Sprite>();
            icon.Object.Add(new UIWidgetUpgradableIcon { type = UIWidgetUpgradableIcon.TYPE.BUILDING });
            Assert.Equal(AssetHelper.GetResource(prize.reward_building), icon.Image);
        },
        ["a relay tells of what has its tag, as it comes and goes"] = () =>
        {
            var ear = new SceneObject("belt").Add<Ear>();
            ear.Object.Add(new UIPopupSushiBarProduct { receive = ear.Object, enter = "Touched", exit = "Left" });
            new SceneObject("cup").Add<SphereCollider>();
            var roll = new SceneObject("roll") { Tag = "Sushi" }.Add<SphereCollider>();
            Wait(.2f);
            roll.Object.Position = new(9, 0, 0);
            Wait(.2f);
            Assert.Equal("+roll-roll", ear.Heard);
        },
        ["a look reaches the children, and a tab goes by its number"] = () =>
        {
            var child = Node().Add(new UIButtonEnable { label = Put<Label>() });
            var area = Put<HitArea>("tab_2");
            area.Object.Add(new UIButtonEnable { childs = [child], off = new() { label = Red } }).Off();
            Assert.Equal((Red, false), (child.label!.Color, area.Enabled));
            area.Object.Add<UIButtonTab>().Switch(2);
            Assert.True(area.Enabled);
        },
        ["a bright button spares the listed pictures and goes out by itself"] = () =>
        {
            var frame = Put<Sprite>();
            var spared = Put<Sprite>("spared", frame.Object);
            frame.Object.Add(new UIButtonBrightModifiable { mode = UIButtonBrightModifiable.MODE.MAKE_NONE_TARGET_LIST, target_list = [spared] });
            frame.Object.Send("OnPress", true);
            Assert.Equal((true, false), (frame.Bright, spared.Bright));
            Wait(.1f);
            Assert.False(frame.Bright);
        },
        ["a switch that may only be turned on stays on"] = () =>
        {
            var toggle = Node().Add(new CustomUI.UIToggle { startingValue = false, action = CustomUI.UIToggle.ACTION.ENABLED, targets = [Node()] });
            Wait(.1f);
            Assert.False(toggle.targets[0].Active);
            toggle.OnClicked();
            toggle.OnClicked();
            Assert.True(toggle.targets[0].Active);
        },
        ["a countdown tells of its end once"] = () =>
        {
            var (ear, began) = (Put<Ear>(), Time.UtcNow);
            Time.Clock = () => began;
            var clock = Node().Add(new UIWidgetRemainTime { hour = Put<Label>(), min = Put<Label>(), receive = ear.Object, id = 7 });
            clock.SetTime(TimeControl.Instance.AddMinute(26 * 60 + 5));
            Wait(.1f);
            Assert.Equal(("26", "05", ""), (clock.hour!.Text, clock.min!.Text, ear.Heard));
            began = began.AddDays(2);
            Wait(.1f);
            Assert.Equal(("00", "00", "7"), (clock.hour.Text, clock.min.Text, ear.Heard));
        },
        ["an event that is over has no time left"] = () =>
        {
            var end = Put<UIWidgetEventEnd>();
            var time = Put<Label>("txt_time", end.Object);
            Put<Sprite>("img_clock", end.Object);
            Put<Label>("txt_explain", end.Object);
            end.SetByEndEpochTime(false, SyncTimeControl.Instance.epoch_now - 90_000, "");
            Assert.Equal(StringUtility.toTime(0), time.Text);
            Assert.True(Atlas.Main.Has("icon_watch") && Atlas.Main.Has("icon_watch2"));
        },
        ["a number counts on from where it stands"] = () =>
        {
            var label = Put<Label>();
            var number = label.Object.Add<UILabelInterpolation>();
            number.Set(1000);
            Wait(.1f);
            Assert.InRange(number.value, 1, 999);
            number.Set(5);
            Wait(1);
            Assert.Equal("5", label.Text);
        },
        ["a fraction takes the colour of its range"] = () =>
        {
            var fraction = Node().Add(new UILabelFraction { label = Put<Label>() });
            fraction.ranges = [new() { range = new(0, .9f), color = [Blue] }, new() { range = new(.9f, 1), color = [Red] }];
            fraction.Set(12, 10);
            Wait(.1f);
            Assert.Equal("[FF0000]12[-] / 10", fraction.label.Text, ignoreCase: true);
        },
        ["a ticker never runs out"] = () =>
        {
            var ticker = Node().Add(new LabelFlow { Text = [Put<Label>(), Put<Label>()], ScrollSpeed = 500 });
            ticker.ChangeText("The ferry is late");
            Wait(3);
            var (first, second) = (ticker.Text[0], ticker.Text[1]);
            Assert.InRange(first.Object.Position.X, -first.Width - 5, -.1f);
            Assert.Equal(first.Width + 5, second.Object.Position.X - first.Object.Position.X, .01f);
        },
        ["a buff shows its row"] = () =>
        {
            var buff = GameDatabase.Instance.buffs[0];
            var shown = Node().Add(new BuffIcon { id = buff.id, time = Put<Label>(), effect = Put<Label>(), icon = Put<Sprite>() });
            Assert.Equal((buff.resource, $"{buff.value}%"), (shown.icon.Image, shown.effect.Text));
        },
        ["a part slides in, and its timer takes it away"] = () =>
        {
            var slide = Put<Widget>().Object.Add(new UIWidgetAnimation { start = -90, end = 10, hideActicve = false, playAutomatically = true });
            slide.Object.Add(new UIWidgetAnimationTimer { duration = 1 });
            Wait(.8f);
            Assert.Equal((10, 1), (slide.Object.Position.X, slide.Get<Widget>()!.Alpha));
            Wait(1);
            Assert.Equal((-90, false), (slide.Object.Position.X, slide.Object.Active));
        },
        ["an entrance ends whole, and tweens can be played again"] = () =>
        {
            var (fading, growing) = (Put<Widget>(), Node());
            Node().Add(new UIPopupOpenSequence { main = fading, sub = growing });
            Assert.Equal((0, .3f), (fading.Alpha, growing.Scale.X));
            TweenPosition.Begin(growing, .2f, new(50, 0, 0));
            Wait(.5f);
            Assert.Equal((1, 1, 50), (fading.Alpha, growing.Scale.X, growing.Position.X));
            growing.Add<UITweenControl>().Play();
            Wait(.1f);
            Assert.InRange(growing.Position.X, 1, 49);
        },
        ["a widget appears with its level"] = () =>
        {
            var able = Node().Add(new UIWidgetAbleBase { open_level = 5, main = Node() });
            Wait(.1f);
            GameEvent.Publish(GameEvent.BEHAVIOUR.RANK_UP, 4);
            Assert.False(able.main.Active);
            GameEvent.Publish(GameEvent.BEHAVIOUR.RANK_UP, 6);
            Assert.True(able.main.Active);
        },
        ["what is too wide shrinks with the window"] = () =>
        {
            var (corner, banner) = (Put<AnchorScale>(), Node().Add(new Widget { Width = 1920 }).Object.Add<UIAspectScale>());
            Screen.Resize(960, 720);
            Wait(.1f);
            var scales = (corner.Object.Scale.X, banner.Object.Scale.X);
            Screen.Resize(1280, 720);
            Assert.Equal(((.8f, 1080 / 1920f), 1), (scales, corner.Object.Scale.X));
        },
        ["a widget follows a thing of the town"] = () =>
        {
            var (camera, thing) = (new SceneObject("camera").Add<Camera>(), new SceneObject("thing") { Position = new(9, 0, 4) });
            var follower = Node().Add(new UIFollowObject { main_camera = camera, target = thing });
            camera.Aim(thing.Position, 30);
            Wait(.1f);
            Assert.True(Vector3.Distance(new(UITools.Half, 0), follower.Object.Position) < 1);
        },
        ["a balloon does not hide the town before the eye"] = () =>
        {
            UITools.TownCamera = new SceneObject("camera").Add<Camera>();
            var balloon = new SceneObject("balloon") { Position = new(0, 0, 9) };
            var model = balloon.Add<Model>();
            balloon.Add(new Balloon { lantern = balloon, unseen = 14 });
            Wait(.1f);
            Assert.Equal(0, model.Tint.A);
        },
        ["a pointer of one's own takes the place of the system's"] = () =>
        {
            var pointer = Put<UICursor2>();
            Input.Feed(new(InputKind.Move, new(300, 200)));
            Wait(.1f);
            var (shown, mouse) = (Window.ShowsCursor, pointer.Object.Position);
            Input.Feed(new(InputKind.TouchDown, new(120, 80), 1));
            Wait(.1f);
            Input.Feed(new(InputKind.TouchUp, new(120, 80), 1));
            pointer.Object.Active = false;
            Assert.Equal((false, true, new Vector3(300, 200, 0), new Vector3(120, 80, 0)),
                (shown, Window.ShowsCursor, mouse, pointer.Object.Position));
        },
        ["what a finger holds open closes with it, or by Escape"] = () =>
        {
            var shown = Node().Add<UIInputActive>().Object;
            Cases.Hold((StaysAfter(() => Input.Feed(new(InputKind.Down, new(5, 5)))), true), (StaysAfter(Escape), false),
                (StaysAfter(() => { }), true), (StaysAfter(() => Input.Feed(new(InputKind.Up, new(5, 5)))), false));

            bool StaysAfter(Action input)
            {
                shown.Active = true;
                input();
                Wait(.1f);
                return shown.Active;
            }
        },
        ["an explanation that is still read goes with its window, and does not come back with it"] = () =>
        {
            var window = Node();
            var bubble = Put<UIExplanation>(parent: window).Object;
            window.Active = false;
            window.Active = true;
            Assert.False(bubble.Active);
        },
        ["particles among the widgets are seen in their rectangle, while they fly"] = () =>
        {
            var effect = Node().Add(new Particles { Duration = 1 }).Object;
            effect.Position = new(200, 150, 0);
            var widget = effect.Add(new UIEffectEmitterWidget { Size = new(160, 80), Pivot = new(0, .5f) });
            Wait(.1f);
            var corners = widget.WorldCorners.Select(effect.GetBelow<Camera>()!.ToViewport).Select(at => (MathF.Round(at.X, 3), MathF.Round(at.Y, 3)));
            Assert.Equal([(0, 0), (0, 1), (1, 1), (1, 0)], corners);
            Wait(3);
            Assert.Empty(World.FindAll<Camera>());
        },
        ["a camera switches layers, and effects by their keys"] = () =>
        {
            var camera = new SceneObject("camera").Add<Camera>();
            camera.LayerCullingToggle("Guest", isOn: false);
            Assert.Equal((false, true), (camera.Shows(Layers.Guest), camera.LayerCullingIncludes("Building")));
            var effects = camera.Object.Add(new CameraPostProcessing { main = camera });
            effects.items = [new() { key = "blur", profile = CameraEffect.Blur }];
            effects.Apply("blur");
            effects.Apply("");
            Assert.True(effects.IsApply("blur"));
            effects.ApplyOption();
            Assert.Equal(CameraEffect.None, camera.Effect);
        },
        ["pictures take turns"] = () =>
        {
            var picture = Put<Picture>();
            picture.Object.Add(new UITextureAni { textures = [new("a", 1, 1), new("b", 1, 1)], duration = .2f });
            picture.Object.Add(new UITextureTiling { speed = Vector2.One });
            Wait(.3f);
            Assert.Equal("b", picture.Texture!.Name);
            Assert.True(picture.Part is { X0: > 0, Width: > .99f and < 1.01f });
        },
        ["the next day closes by itself, and an invitation is followed once"] = () =>
        {
            UIPopupRoot.Instance.Open("town_next_day");
            Wait(2.5f);
            Assert.True(UIPopupRoot.Instance.Find("town_next_day")!.Active);
            Wait(1);
            Assert.False(UIPopupRoot.Instance.Find("town_next_day")!.Active);
            var (survey, followed) = (UIPopupRoot.Activate<UIPopupSurvey>("town_facebook_survey")!, 0);
            survey.onOk = () => followed++;
            survey.Open();
            survey.OnOk();
            survey.OnOk();
            Assert.Equal((1, false), (followed, survey.Object.Active));
        },
        ["plain prompts answer by message"] = () =>
        {
            var ear = Put<Ear>();
            var price = Node().Add(new UIPopupEnchant { txtTittle = Put<Label>(), txtDesc = Put<Label>(), txtCoin = Put<Label>() });
            price.Open("", 25, 1200, ear.Object, "Yes");
            price.OnOk();
            var box = Node().Add(new UIOkCancelMessageBox { target = ear.Object, methodCancel = "No" });
            Wait(.1f);
            Escape();
            Assert.Equal(("yesno", "1,200", false), (ear.Heard, price.txtCoin.Text, box.Object.Active));
            Assert.Contains("25", price.txtDesc.Text);
        },
        ["a description keeps off the left edge"] = () =>
        {
            var info = Node().Add(new UIPopupSkillInfo { parent = UIPosition.Instance.pivot, txt_desc = Put<Label>(), img_board = Put<Sprite>() });
            info.Open(Node(), "Carries two cases at once");
            Wait(.1f);
            Assert.Equal(info.txt_desc.Width / 2f + 25, info.Object.Position.X);
        },
        ["the help book shows one page of one topic"] = () =>
        {
            SceneObject[] pages = [Node(), Node(), Node()];
            var book = Node().Add(new UIPopupHelp { help = [new() { id = "a", desc = pages[..2] }, new() { id = "b", desc = pages[2..] }] });
            book.list = new() { parent = Node(), item = Node() };
            book.board = new() { main = Node(), title = Put<Label>(), toggle = [Put<Toggle>("tab_0"), Put<Toggle>("tab_1")] };
            foreach (var named in book.board.toggle.Select(tab => tab.Object).Append(book.list.item))
                Put<Label>("txt_name", named);
            Wait(.1f);
            book.OnSelect(book.list.parent.Children[0]);
            book.OnSelectDesc(book.board.toggle[1].Object);
            Assert.Equal([false, true, false], pages.Select(page => page.Active));
            book.OnSelect(book.list.parent.Children[1]);
            Assert.Equal([false, false, true, false], pages.Append(book.board.toggle[1].Object).Select(page => page.Active));
        },
        ["a value has its unit"] = () =>
        {
            var (value, gap) = (Put<Label>(), Put<Label>());
            var property = Node().Add(new UIWidgetProperty { option = Node(), txt_value = value, txt_gap = gap, img_arrow = Put<Sprite>() });
            property.suffix = UIWidgetProperty.SUFFIX.RATE;
            property.Set(.54f);
            property.SetOption(up: false, 3);
            Assert.Equal(("0.5%", "[ff5f11]-3[-]"), (value.Text, gap.Text));
        },
        ["a small scene's music fades over, and stops"] = () =>
        {
            var player = new SceneObject("music").Add(new BGMPlayer { clips = [Resources.Load<Sound>("sounds/music/town_night")!] });
            player.Object.Add(new BGMAutoPlay { clip = "town_night" });
            Wait(1);
            var source = player.Get<AudioSource>()!;
            Assert.Equal((true, .35f), (source.Playing, source.Volume));
            player.Stop();
            Wait(1);
            Assert.False(source.Playing);
        },
        ["without a town, neither a held tooltip nor a row of the detail offers a way"] = () =>
        {
            var (goods, began) = (GameDatabase.Instance.building_products[0].products[0], Time.UtcNow);
            (Me.info.Rank, Time.Clock) = (30, () => began.AddSeconds(Time.RealNow));
            var detail = UIPopupRoot.Activate<UIPopupItemDetail>("town_item_detail")!;
            detail.Open();
            detail.SetItem(goods).SetCount(5).Build(isMission: false);
            Input.Feed(new(InputKind.Down, new(5, 5)));
            UIWidgetToolTip.Instance.ShowRecipe(goods, Node());
            Wait(2);
            Input.Feed(new(InputKind.Up, new(5, 5)));
            Assert.Equal((true, false), (detail.Object.Active, detail.shortcuts.Live[0].Get<Button>()!.Interactive));
        },
        ["a title bar closes by its last callback alone"] = () =>
        {
            var (bar, closed) = (Node().Add(new UIPopupTitle { close = Put<Trigger>(), resources = [Node(), Node()] }), "");
            bar.SetClose(() => closed += "first");
            bar.SetClose(() => closed += "second");
            bar.SetResource(1);
            bar.close.Object.Send("OnClick");
            Assert.Equal(("second", false, true), (closed, bar.resources[0].Active, bar.resources[1].Active));
        },
        ["whatever moves a picture leaves the others alone"] = () =>
        {
            Picture film = Put<Picture>(), waves = Put<Picture>(), slide = Put<Picture>(), copy = Put<Picture>();
            film.Object.Add(new TextureAnimation { textures = [new("a", 1, 1), new("b", 1, 1)], duration = .2f });
            waves.Object.Add(new WaterShaderConfig { speed = 2, offset = new(0, .5f) });
            slide.Object.Add(new TextureTiling { offset = new(0, 1) });
            copy.Object.Add(new AnimatedTexture { renderer = copy, texture = new("c", 1, 1) });
            copy.Object.Add(new MaterialRenderQueue { value = 7 });
            slide.Object.Add(new MeshRendererSortingHelper { sortingOrder = 5 });
            Wait(.25f);
            Assert.Equal(("b", "c", 7, 5), (film.Texture!.Name, copy.Texture!.Name, copy.Depth, slide.Depth));
            Assert.Equal(((float)(Time.Now * 2 % 1), .5f), (waves.Part.X0, waves.Part.Y0));
            Assert.Equal((0, .25f), (slide.Part.X0, MathF.Round(slide.Part.Y0, 2)));
        },
        ["pictures of one's own go with their tree"] = () =>
        {
            var root = Node();
            var picture = Put<Picture>("picture", root);
            picture.Texture = new("portrait", 4, 4);
            root.Add<AutoDestroyMaterials>();
            Wait(.1f);
            Assert.Single(picture.Object.Components.OfType<AutoDestroyMaterials>());
            root.Destroy();
            Wait(.1f);
        },
        ["a finger runs what it passes over"] = () =>
        {
            var camera = new SceneObject("camera").Add<Camera>();
            camera.Aim(default, 20);
            var bell = new SceneObject("bell").Add<SphereCollider>().Object.Add<Trigger>();
            int rings = 0;
            bell.HoverOver.Add(() => rings++);
            camera.Object.Add<OnTouchOver>();
            Wait(.1f);
            Input.Feed(new(InputKind.TouchDown, camera.ToScreen(default).AsVector2()));
            World.Step();
            Input.Feed(new(InputKind.TouchMove, new(1, 1)));
            World.Step();
            Assert.Equal(1, rings);
        },
        ["a board turns with the town's camera"] = () =>
        {
            var board = new SceneObject("board").Add(new Billboard { offset = new(0, 180, 0) });
            SceneTownCamera.onCameraRotationUpdate.OnNext(new() { position = Vector3.UnitX, up = Vector3.UnitY });
            Assert.Equal(-1, board.Object.Forward.X, .001f);
        },
        ["a new pulse takes the place of the last"] = () =>
        {
            Put<DeviceVibrate>();
            DeviceVibrate.Play(.2f, 0);
            DeviceVibrate.Play(.2f, .3f);
            Assert.False(DeviceVibrate.Instance.IsOn);
            Wait(.4f);
            Assert.True(DeviceVibrate.Instance.IsOn);
            Wait(.2f);
            Assert.False(DeviceVibrate.Instance.IsOn);
        },
        ["codes of jobs, catches and grades have names"] = () => Cases.Hold(
            (StringTable.toRare(203, false), "Junior +3"), (StringTable.toRare(203, true), "+3"), (StringTable.toRare(200, true), ""),
            (StringTable.toRare(-1, false), "Not Find Rare : -1"), (StringTable.toType(3), "Chef"), (StringTable.toFish(1), "Fish"),
            (StringTable.toType(4), "Not Find Type : 4"), (StringTable.toString(987_654), "Not Find Table String : 987654")),
        ["presents in the town hide while the story plays"] = () =>
        {
            var box = Node().Add(new ActionFriendPresentBox { layer = Put<Widget>() });
            var actions = new SceneObject("actions").Add(new SceneTownActions { actions = [box] });
            actions.Register(box);
            actions.Stop();
            Assert.Equal(0, box.layer.Alpha);
            actions.Resume();
            Assert.Equal(1, box.layer.Alpha);
        },
        ["a developer's panel takes itself away, and a label tells of the build"] = () =>
        {
            var panel = Node().Add<USER.UserDebug>();
            var label = Put<Label>();
            label.Object.Add(new ClientVersion { date = "2027/03/10" });
            Wait(.1f);
            Assert.Equal((true, "build date : 2027/03/10 : "), (panel == null, label.Text));
        },
        ["labels tell the frame rate, and keep to their language"] = () =>
        {
            var rate = Node().Add(new UIFPS { label = Put<Label>() });
            rate.label.Object.Add(new UIWidgetLocalization { key = "Korean" });
            Wait(1);
            Assert.Equal(("60 fps", 0), (rate.label.Text, rate.label.Alpha));
        },
        ["a pool of plain objects hands out the oldest, made ready"] = () =>
        {
            var pool = new SimpleObjectPool.ObjectPool<List<int>>(() => [], list => list.Clear());
            List<int> oldest = [1];
            pool.Put(oldest);
            pool.Put([2]);
            Assert.Same(oldest, pool.Get());
            Assert.Empty(oldest);
        },
        ["the arrows of the older mine stand where its own camera sees the miner"] = () =>
        {
            Camera shaft = new SceneObject("shaft").Add<Camera>(), screen = new SceneObject("screen").Add<Camera>();
            shaft.Aim(new(9, 0, 4), 30);
            screen.Aim(new(-70, 0, 2), 90, yaw: 20);
            var arrows = new SceneObject("arrows");
            var miner = new SceneObject("miner") { Position = new(11, 1, 5) }.Add(new VexaSpriteMinePlayer
            {
                playerSpriteRenderer = Put<Sprite>(),
                playerAnimator = Put<Animator>(),
                otherScreenObjectFollower = arrows.Add(new OtherScreenObjectFollower { from = shaft, to = screen }),
            });
            miner.otherScreenObjectFollower.target = miner.Object;
            miner.SetAction(MinePlayer.ACTION.ATTACK_DOWN);
            miner.SetDirection(MinePlayer.DIRECTION.RIGHT);
            miner.UpdateArrows();
            Assert.Equal((MinePlayer.ACTION.ATTACK_DOWN, true), (miner.GetCurrentAction(), miner.playerSpriteRenderer.Flip));
            var (seen, shown) = (shaft.ToScreen(miner.Object.WorldPosition), screen.ToScreen(arrows.WorldPosition));
            Assert.InRange(Vector2.Distance(seen.AsVector2(), shown.AsVector2()), 0, .5f);
        },
        ["a mark of the older mine answers press and release, but not once it is gone"] = () =>
        {
            int runs = 0;
            var mark = Node().Add<OnClickEventHandler>();
            mark.events.Add(() => runs++);
            mark.OnPress(true);
            mark.OnPress(false);
            mark.events.Add(() => mark.Object.Active = false);
            mark.OnPress(true);
            mark.OnPress(false);
            Assert.Equal(3, runs);
        },
        ["a tiller appears under the finger and turns with it"] = () =>
        {
            var (root, key) = (Put<Widget>(), Node());
            var tiller = Put<Widget>().Object.Add(new UIWidgetBoatControl { root = root, key = key, dot = [Node(), Node()], Play = true });
            Input.Feed(new(InputKind.Move, new(300, 200)));
            Wait(.1f);
            tiller.OnPress(true);
            tiller.OnDrag(new(30, 8));
            tiller.OnDrag(new(20, 0));
            Assert.Equal((50, 50, 340), (tiller.Value, tiller.dot[0].Position.X, MathF.Round(key.Angles.Z)));
            Assert.InRange(Vector2.Distance(root.Canvas!.MiddleOf(root), new(300, 200)), 0, 1);
            tiller.OnPress(false);
            Wait(.5f);
            Assert.Equal((0, 0), (tiller.Value, root.Alpha));
        },
        ["a bar of health follows its owner, and a combo counts"] = () =>
        {
            var (camera, shark) = (new SceneObject("camera").Add<Camera>(), new SceneObject("shark") { Position = new(9, 0, 4) });
            camera.Aim(shark.Position, 30);
            var health = Put<Widget>().Object.Add(new UIWidgetRedaguHealth { bar = Put<Sprite>(), tween = Put<TweenScale>(), offset = new(0, 40, 0) });
            health.OnInit(4, shark);
            health.OnHit(1);
            Wait(.1f);
            Assert.Equal(.25f, health.bar.Amount);
            Assert.InRange(Vector3.Distance(new(UITools.Half + new Vector2(0, 40), 0), health.Object.Position), 0, 1);
            var combo = Node().Add(new UIWidgetCombo { count = Put<Label>(), timer = Put<Sprite>(), tween = Put<TweenScale>() });
            combo.Set(12);
            combo.Time(.5f);
            Assert.Equal(("12", .5f), (combo.count.Text, combo.timer.Amount));
        },
        ["an older reminder waits for the tap on its widget"] = () =>
        {
            var step = Node().Add<NudgeCommandWidgetSelect>();
            step.Initialize("town_chapter/btn_close", check_press: true);
            step.Enter(null!);
            UIPopupRoot.Instance.Open("town_chapter");
            Wait(1);
            Press(new(5, 5));
            Assert.False(step.complete);
            Press(step.target!.Get<Widget>()!.Canvas!.MiddleOf(step.target.Get<Widget>()!));
            Assert.True(step.complete);
            step.Exit(null!);
            Assert.True(step.target == null);

            static void Press(Vector2 place)
            {
                Input.Feed(new(InputKind.Move, place));
                Input.Feed(new(InputKind.Down, place));
                Wait(.1f);
            }
        },
        ["cues sound at their moment, and not over an advertisement"] = () =>
        {
            var pop = SoundManager2.Instance.FindClip("pop_2")!;
            var bell = new SceneObject("bell") { Active = false };
            bell.Add(new AudioSource { Clip = pop });
            bell.Add<SoundOnTrigger>();
            var button = Node().Add(new UIEventSound { clip_id = "pop_2", trigger = UIEventSound.Trigger.OnRelease }).Object;
            var older = Put<SoundManager>();
            older.clips = [pop];
            Cases.Hold(
                (Sounds(() => older.Play("pop", 1)), true),
                (Sounds(() => older.Play("drum", 1)), false),
                (Sounds(() => bell.Active = true), true),
                (Sounds(() => button.Send("OnPress", true)), false),
                (Sounds(() => button.Send("OnPress", false)), true),
                (Sounds(() => (bell.Active, SoundManager2.Instance.isStop, bell.Active) = (false, true, true)), false));

            bool Sounds(Action cue)
            {
                pop.Make();
                World.FindAll<AudioSource>().ForEach(source => source.Stop());
                var block = new float[20_000];
                Mixer.Mix(block);
                cue();
                Mixer.Mix(block);
                return block.Max() > 0;
            }
        },
    };

    public static TheoryData<string> Names => [.. Uses.Keys];

    [Theory, MemberData(nameof(Names))]
    public void Hold(string use)
    {
        var clock = Time.Clock;
        Layouts.Open();
        UIPopupBase.RestorePage = false;        // the HUD wants a town
        Wait(.1f);
        try { Uses[use](); }
        finally { Time.Clock = clock; }
        Assert.Equal(0, Log.Errors);
    }
}
