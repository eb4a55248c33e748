using System.Numerics;
using Engine;
using TOWN;

namespace Game.Tests;

/// <summary>Pieces of the HUD, the town and the start that no journey comes by, each put to its one use.</summary>
public sealed class HudPieces : OnlineFixture
{
    sealed class Ear : Component
    {
        public static string Heard = "";
        void Open() => Heard += $"+{Name}";
        void Close() => Heard += $"-{Name}";
    }

    sealed class Step : NetEventBase
    {
        public override void Enter()
        {
            base.Enter();
            Ear.Heard += Name;
        }
    }

    sealed class Kiln : BuildingWorkProxy<Kiln>;

    static SceneObject Node(string name = "node", SceneObject? parent = null) => new(name, parent ?? UIPosition.Instance.pivot);
    static T Put<T>(string name = "node", SceneObject? parent = null) where T : Component, new() => Node(name, parent).Add<T>();

    static readonly Dictionary<string, Action> Uses = new()
    {
        ["the menu's mark follows the mailbox, and warns of a mail that runs out"] = () =>
        {
            Post(5);
            var mark = Node();
            var label = Put<Label>("txt_badge", mark);
            SceneTown.done = true;
            Node().Add(new UIWidgetSideMenu { notify = mark });
            Frames(2);
            Assert.Equal((true, "N"), (mark.Active, label.Text));
            Services.mails.list[0].expiry_time = SyncTimeControl.Instance.Epoch + TimeControl.echoTickPerDay;
            GameEvent.Publish(GameEvent.BEHAVIOUR.MAIL_NEW);
            Assert.Equal("!", label.Text);
            Services.mails.Receive(Services.mails.list[0].id, _ => { });
            Until(() => !mark.Active);
        },
        ["the menu's entries are marked from level 5 on"] = () =>
        {
            Post(5);
            var menu = UIPopupRoot.Instance.Find("town_side_menu")!;
            Assert.False(UIWidgetSideMenu.CheckMail());
            USER.User.me.info.Rank = 5;
            Assert.Equal((true, false), (UIWidgetSideMenu.CheckMail(), UIWidgetSideMenu.CheckAttendance()));
            Assert.Equal([true, false], new[] { "btn_mailbox", "btn_attendance" }.Select(entry => menu.FindDeep(entry)!.FindDeep("img_mark")!.Active));
        },
        ["a position of the level's gauge is so much experience"] = () =>
        {
            UIWidgetPlayerInfo.GetExpValue(2.5, out int exp, out int total);
            var (level, next) = (UserHelper.GetRankData(3), UserHelper.GetRankData(4));
            Assert.Equal(((level.exp + next.exp) / 2, next.exp), (exp, total));
        },
        ["the competition of an event stands in what the login brought"] = () =>
        {
            Assert.Equal("", GSDataHelpers.GetPlayerCompetition("7"));
            Services.datas["player_script_data"] = AzureClient.AZObject.FromJson("""{"Competition":[{"event_id":"6"},{"event_id":"7","competition_id":"c"}]}""")!;
            Assert.Equal("c", GSDataHelpers.GetPlayerCompetition("7"));
        },
        ["the remote settings come from the server, and a tester's are his own"] = () =>
        {
            Assert.Equal(7200, NetEventFirebaseRemoteConfig.AdvertisementGuestExtraCoolTime());
            Services.auth.isBeta = true;
            var step = Put<NetEventFirebaseRemoteConfig>();
            step.Enter();
            Until(() => step.State == NetEventBase.STATE.SUCCESS);
            Assert.Equal(180, NetEventFirebaseRemoteConfig.AdvertisementGuestExtraCoolTime());
            Assert.Equal(8, NetEventFirebaseRemoteConfig.gold_discount_sale!.GetGSDataList("list")!.Count);
            Services.auth.isBeta = false;
            step.Enter();
            Assert.NotEmpty(NetEventFirebaseRemoteConfig.notice!.GetGSDataList("notices")!);
        },
        ["the mail button does not count what has run out"] = () =>
        {
            Post(5);
            var mail = Node().Add(new UIWidgetMail { main = Node(), count_label = Put<Label>() });
            Assert.Equal("1", mail.count_label.Text);
            Services.mails.list[0].expiry_time = 1;
            GameEvent.Publish(GameEvent.BEHAVIOUR.MAIL_NEW);
            Assert.False(mail.main.Active);
        },
        ["the chat's button counts to 200, and only in its own kind of town"] = () =>
        {
            var chat = Node().Add(new UIWidgetChatIcon
            {
                obj_count = Node(),
                label_count = Put<Label>(),
                chatting = Put<Widget>(),
                nudge = new() { main = Node(), tween = Put<TweenRotation>() },
            });
            Frames(2);
            GameEvent.onClanChatBadgeCount.OnNext(250);
            GameEvent.onClanChatBadge.OnNext(true);
            chat.type = UIWidgetChatIcon.ICON_TYPE.TYPE_OTHER;
            GameEvent.onClanChatBadgeCount.OnNext(3);
            Assert.Equal("200", chat.label_count.Text);
        },
        ["a gain's label flies into its corner and is gone"] = () =>
        {
            UIWidgetEarnResource.Create("ui/ui_earn_label", new(100, 100, 0), 5);
            var gain = UIPosition.Instance.pivot.GetBelow<UIWidgetEarnCoin>()!;
            Frames(110);
            Assert.Equal(("+5", UITools.Width - 440), (gain.label.Text, MathF.Round(gain.Object.Position.X)));
            Frames(20);
            Assert.True(gain == null);
        },
        ["a buff's mark comes from the pool and goes back"] = () =>
        {
            List<UIBuffMark> marks = [];
            var mark = UIBuffMark.Get(Node(), marks).Set(new() { enable_size = true, size = new(20.9f) });
            Assert.Equal((true, 20), (mark.Object.Active, mark.icon.Width));
            UIBuffMark.Destroy(marks);
            Assert.Equal((false, 0), (mark.Object.Active, marks.Count));
        },
        ["a mail that the player sends himself arrives"] = () =>
        {
            bool sent = false;
            Services.mails.SendMail([Services.mails.MakeRewardData(10002, 70, 0, 0, 0, 10002, "")], done => sent = done);
            Until(() => sent);
            Services.mails.Load_Mail(null);
            Until(() => Services.mails.list.Exists(mail => mail.reward is { id: 10002, count: 70 }));
        },
        ["a paid name is refused to a player without the cash"] = () =>
        {
            int? code = null;
            Services.auth.NicknameChange("Mia", reply => code = reply.ScriptData!.GetIntOrDefault("return_code"));
            Until(() => code != null);
            Assert.Equal(-1, code);
        },
        ["a side page closes one tab before it opens the next"] = () =>
        {
            var page = Node().Add(new UIPageRight { popup = [Put<Ear>("a").Object, Put<Ear>("b").Object], tabs = [Put<Toggle>(), Put<Toggle>()] });
            page.SelectTab(0);
            page.SelectTab(1);
            Assert.Equal((false, true), (page.tabs[0].Value, page.tabs[1].Value));
            page.Close();
            Assert.Equal("+a-a+b-b", Ear.Heard);
        },
        ["the chat stays open for the player while it is only faded"] = () =>
        {
            var chat = Put<Widget>().Object.Add(new UIPageChat { main = Put<Ear>("chat").Object });
            chat.Open();
            chat.FadeOut();
            Assert.True(UIPageChat.open);
            chat.Close();
            Assert.Equal((false, "+chat-chat"), (UIPageChat.open, Ear.Heard));
        },
        ["a day's buffs replace those of the day before"] = () =>
        {
            var buff = GameDatabase.Instance.buffs[0];
            GameDatabase.Instance.weekly_buffs = [new() { id = 1, lists = [new(buff.id, 1), new(buff.id, 1)] }];
            var row = Node().Add(new UIWidgetDailyBuff { grid = Node(), item = Put<Sprite>("img_buff", Node()).Object.Parent! });
            row.Build(1);
            row.Build(1);
            Assert.Equal([buff.resource, buff.resource], row.grid.GetAllBelow<Sprite>().Select(icon => icon.Image));
            row.Build(2);
            Assert.Empty(row.grid.Children);
        },
        ["the battery is read at once"] = () =>
        {
            var battery = Node().Add(new UIWidgetBattery { gauge = Node().Add(new Sprite { Amount = 0 }), charge = Node() });
            Frames(2);
            Assert.Equal((1, false), (battery.gauge.Amount, battery.charge.Active));
        },
        ["a row of rewards forgets the row before"] = () =>
        {
            var viewer = UIWidgetToggleViewer.Instance;
            viewer.Open(Node(), default);
            viewer.view_simple_reward([new(10001, 1), new(10005, 2)]);
            viewer.view_simple_reward([new(10002, 1200)]);
            Assert.Equal("1,200", Assert.Single(viewer.simple_reward.main.GetAllBelow<Label>()).Text);
        },
        ["a sequence runs its steps in turn, and fails with one"] = () =>
        {
            var sequence = Node().Add(new NetEventSequence { nodes = [Put<Step>("a"), Put<Step>("b")] });
            sequence.Enter();
            sequence.nodes[0].state = NetEventBase.STATE.SUCCESS;
            Assert.Equal(NetEventBase.STATE.CONTINUE, sequence.DoUpdate());
            sequence.nodes[1].state = NetEventBase.STATE.FAILURE;
            Assert.Equal(NetEventBase.STATE.FAILURE, sequence.DoUpdate());
            sequence.Exit();
            sequence.Enter();
            Assert.Equal("a*b*a*", Ear.Heard);
        },
        ["a work of the center is the same for every model of its building"] = () =>
        {
            var (first, second) = (Put<Kiln>("first"), Put<Kiln>("second"));
            var shared = first.GetReference(7);
            Assert.Equal((true, true, "work_Kiln_7"), (shared == second.GetReference(7), shared != first, shared.Name));
            Assert.Equal((true, false), (first.IsProxy, ((Kiln)shared).IsProxy));
            first.ChangeProxyID(8);
            Assert.True(Services.work_center.Find(7) == null && Services.work_center.Find(8) == shared);
            first.Destroy();
            Frames(2);
            Assert.True(shared == null && Services.work_center.Find(8) == null);
        },
        ["the levels of graphics power can be asked for alone"] = () =>
        {
            bool done = false;
            var options = Put<GameSparksPowerOptions>();
            options.StartRoutine(Ask());
            Until(() => done);

            System.Collections.IEnumerator Ask()
            {
                yield return options.StartRoutine(options._Load());
                done = true;
            }
        },
        ["an effect follows its target, and is used again when that is gone"] = () =>
        {
            var (effects, target) = (new SceneObject("fx").Add<SceneTownFX>(), new SceneObject("target"));
            effects.Add(target, "smoke", "effects");
            target.Position = new(3, 0, 4);
            Frames(2);
            Assert.Equal(new Vector3(3, 0, 4), effects.Object.Children[0].WorldPosition);
            target.Destroy();
            Frames(600);
            effects.Add(effects.Object, "smoke", "effects");
            Assert.True(Assert.Single(effects.Object.Children).Get<Particles>()!.Playing);
        },
        ["sparks keep in step with their clip"] = () =>
        {
            var (player, sparks) = (new SceneObject("worker").Add(new ClipPlayer { Clip = "walk" }), Particles.Make("sparkle"));
            player.Object.Add(new TOWN.Sequence { _animation = player, clip = "walk", particles = [new() { frame = 6, particle = sparks }] });
            Frames(400);
            Assert.True(sparks.Object.Active);
            Assert.Equal(player["walk"]!.Time % player["walk"]!.Clip.Length - .2f, sparks.Age, .04f);
        },
        ["a slot is open with one of its decorations, and a crop shows one stage"] = () =>
        {
            GameDatabase.Instance.build_slots = [new() { id = 7, list = [56002] }];
            Deco[] slots = [Node("deco_56001").Add(new Deco { Index = 7 }), Node("deco_56002").Add(new Deco { Index = 7 })];
            Array.ForEach(slots, slot => slot.Init());
            Assert.Equal([false, true], slots.Select(slot => slot.IsOpen()));
            var crop = Node().Add(new Crop { stage = [new() { level = 1, @object = Node() }, new() { level = 2, @object = Node() }] });
            crop.Set(2);
            Assert.Equal([false, true], crop.stage.Select(stage => stage.@object.Active));
        },
    };

    public static TheoryData<string> Names => [.. Uses.Keys];

    [Theory, MemberData(nameof(Names))]
    public void Hold(string use)
    {
        BadgeBuilder.Init();
        Layouts.Open();
        (UIPopupBase.RestorePage, Ear.Heard) = (false, "");        // the HUD wants a town
        Frames(6);
        try { Uses[use](); }
        finally { SceneTown.done = false; }
    }
}
