/*
 * Console commands that change the player's purse, goods and story, and the speed of time. Purse
 * commands publish the game's own events through ChangePurse, which then sets the counter on
 * screen to match. Goods are written straight to AssetHelper, and an event is published
 * afterwards. The chapter group rebuilds the story by replaying the effects of the steps that come
 * before a level. The purse commands need a loaded town and throw without one.
 */
using CLI;
using TOWN;
using USER;
using static CLI.Result;
using static GameEvent.BEHAVIOUR;

// The commands that change the player and the town's time.
public partial class CommandLine
{
    public static class gold
    {
        [Bind] public static Result add(int i) => Give(KZMType.Gold, GOLD_OBTAIN, i);
        [Bind] public static Result clear() => TakeAll(KZMType.Gold, GOLD_USE);
    }

    public static class cash
    {
        [Bind] public static Result add(int i) => Give(KZMType.BlueStone, CASH_OBTAIN, i);
        [Bind] public static Result clear() => TakeAll(KZMType.BlueStone, CASH_USE);
    }

    public static class clover
    {
        [Bind] public static Result add(int i) => Give(KZMType.Clover, CLOVER_OBTAIN, i);
        [Bind] public static Result clear() => TakeAll(KZMType.Clover, CLOVER_USE);
    }

    static Result Give(KZMType currency, GameEvent.BEHAVIOUR obtain, int count)
    {
        ChangePurse(currency, obtain, count);
        return Success($"Add called: {count}");
    }

    static Result TakeAll(KZMType currency, GameEvent.BEHAVIOUR use)
    {
        // The whole present count is used up, which leaves the purse at zero once the event is
        // booked.
        ChangePurse(currency, use, AssetHelper.GetCount((int)currency));
        return Success("Clear called: ");
    }

    // No coins fly, so the counter is moved here: by the change of the purse, once, whatever the event has done to it.
    static void ChangePurse(KZMType currency, GameEvent.BEHAVIOUR behaviour, int count)
    {
        // It is the town that books the event.
        if (!SceneTown.done) throw new InvalidOperationException("No town is loaded");
        var counter = SceneTownCurrency.Instance.Counter(currency)!;
        // What the purse holds but the counter does not yet show. With 100 in the purse and 90 on
        // the counter this is 10; after 50 more the purse has 150 and the counter is set to 140,
        // leaving the same 10 to arrive.
        int inFlight = AssetHelper.GetCount((int)currency) - counter.Value;
        // The event must have changed the purse by the time this returns, since the next line
        // reads the new count.
        GameEvent.Publish(behaviour, count: count);
        counter.Value = AssetHelper.GetCount((int)currency) - inFlight;
    }

    public static class goods
    {
        [Bind]
        public static Result set(int id, int count)
        {
            AssetHelper.SetCount(id, count);
            return Stored($"Set called: {id} : {count}");
        }

        [Bind]
        public static Result add(int id, int count)
        {
            AssetHelper.AddCount(id, count);
            return Stored($"Add called: {id} : {count}");
        }

        [Bind]
        public static Result clear(int id)
        {
            AssetHelper.SetCount(id, 0);
            return Stored($"Set called: {id}");
        }

        /// <summary>
        /// Called after the count has been written, so that whoever handles the event reads the new
        /// number.
        /// </summary>
        static Result Stored(string reply)
        {
            GameEvent.Publish(STORAGE_UPDATE);
            return Success(reply);
        }
    }

    public static class time
    {
        [Bind]
        public static Result scale(int i)
        {
            TimeControl.timeScale = i;
            return Success($"Scale called: {i}");
        }

        [Bind]
        public static Result reset()
        {
            TimeControl.timeScale = 1;
            return Success("Reset called: ");
        }
    }

    public static class gamesparks
    {
        [Bind] public static Result auth() => Success("auth : " + GameSparksHelpers.GetPlayerID());
    }

    public static class global_property
    {
        [Bind]
        public static Result advertisment(bool value)
        {
            if (GlobalPropertiesHelper.data == null) return Error("global_property not find");
            // Both platforms' properties are set, so the command works the same on either.
            GlobalPropertiesHelper.SetBoolean("advertisment_android_enabled", value);
            GlobalPropertiesHelper.SetBoolean("advertisment_ios_enabled", value);
            return Success($"global_property advertisment : {value}");
        }
    }

    public static class chapter
    {
        /// <summary>More than any mission asks for.</summary>
        const int Plenty = 100_000;

        /// <summary>Sets the level, and the story to where it stands when that level begins.</summary>
        [Bind]
        public static Result rank(int value)
        {
            // Tested before anything is touched, so a refused command leaves level and story as
            // they were.
            if (GameSparksHelpers.GetPlayerID() == "") return Error("chapter rank not find");
            User.me.info.Rank = value;
            User.me.chapter.list.Clear();
            User.me.chapter.isChanged = true;
            // Rank and progress are reset before this call, and the loop below reads
            // ChapterHelper.list only after it.
            ChapterHelper.Build();
            // Takes steps from the start of each chapter up to the first whose rank is not below
            // the value, so steps must be ordered by rank. With ranks 1, 1, 2, 4 and a value of 3,
            // the first three are replayed and the index ends at 3. A chapter whose first step is
            // not below the value gets no index. ToList makes a copy, so events raised by a replay
            // cannot disturb the outer loop by changing the collection.
            foreach (var steps in ChapterHelper.list.Values.ToList())
                foreach (var (done, step) in steps.TakeWhile(step => step.rank < value).Index())
                {
                    Replay(step);
                    // The index counts the steps done, hence the + 1 on a zero-based position. It
                    // is set after every step, so the next replay already sees the progress.
                    User.me.chapter.SetIndex(steps[0].id, done + 1);
                }
            // Published last, when level and story agree again.
            GameEvent.Publish(EXP_UPDATE, count: 1);
            return Success($"chapter rank : {value}");
        }

        [Bind]
        public static Result advance()
        {
            GameEvent.Publish(CHAPTER_ADVANCE);
            return Success("chapter advance success");
        }

        [Bind]
        public static Result npc(int id, int value)
        {
            UserHelper.GetNpc().SetIndex(id, value);
            // Runs after the new index is stored, so that the town's characters are set up from
            // it.
            SceneTownNpc.Instance.Init();
            return Success($"chapter npc : {id} - {value}");
        }

        /// <summary>
        /// Repeats the lasting effect of one step without playing it. Behaviours not listed here
        /// change nothing, though the caller still counts their step as done.
        /// </summary>
        static void Replay(ChapterData step)
        {
            var me = User.me;
            switch (step.behaviour)
            {
                case CHAPTER_BEHAVIOUR.MISSION:
                    // The mission is added first, then both of its values are filled, and only
                    // then is its reward marked.
                    me.mission.Add(step.target);
                    me.mission.Value(step.target, 0, Plenty);
                    me.mission.Value(step.target, 1, Plenty);
                    me.mission.Reward(step.target, true);
                    break;
                case CHAPTER_BEHAVIOUR.BUILDING_REPAIR:
                    GameEvent.Publish(BUILDING_REPAIRS_AVAILABLE, step.target, 1);
                    break;
                case CHAPTER_BEHAVIOUR.NPC_LOCATION:
                    UserHelper.GetNpc().SetIndex(step.target, step.value);
                    GameEvent.Publish(CHAPTER_NPC_LOCATION_START, step.target);
                    break;
                case CHAPTER_BEHAVIOUR.WIDGET_ACTIVE:
                    me.widget.Add(step.target);
                    GameEvent.Publish(CENTER_WIDGET_ACTIVE);
                    break;
                case CHAPTER_BEHAVIOUR.NUDGE_ACTIVE:
                    me.tutorial.SetNudge(true);
                    break;
            }
        }
    }
}
