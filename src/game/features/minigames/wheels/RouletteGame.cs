/// <summary>Sets up a wheel of buffs and picks its winner before it spins: <c>Begin().AddException(id).Add(grade, false).End()</c>.</summary>
public class RouletteGame
{
    readonly RouletteGameSetter gameSetter = new();

    public RouletteData? RouletteData { get; set; }

    public RouletteGameSetter Begin() => gameSetter.Clear();

    public class RouletteGameData
    {
        /// <summary>The winner's place on the wheel; -1 until it is picked.</summary>
        public int index = -1;
        public readonly List<RouletteBuffData> list = [];

        public int Count => list.Count;
        public RouletteBuffData this[int slot] => list[slot];
        public RouletteBuffData SelectedItem => list[index];
    }

    public class RouletteGameSetter
    {
        readonly RouletteGameData gameData = new();
        readonly List<int> exception_list = [];

        public RouletteGameData GameData => gameData;
        static RouletteBuffDataContainer Buffs => GameDatabase.Instance.roulette_buff;

        public RouletteGameSetter Clear()
        {
            gameData.list.Clear();
            gameData.index = -1;
            exception_list.Clear();
            return this;
        }

        /// <summary>Names an id that draws without duplicates avoid.</summary>
        public RouletteGameSetter AddException(int id)
        {
            exception_list.Add(id);
            return this;
        }

        /// <summary>Puts back a slot of a saved wheel.</summary>
        public RouletteGameSetter AddWithId(int item_id)
        {
            gameData.list.AddRange(Buffs.total.Where(buff => buff.id == item_id));
            return this;
        }

        /// <summary>Draws a slot of a grade. When the grade has nothing new left, a duplicate is better than a gap in the wheel.</summary>
        public RouletteGameSetter Add(int grade, bool allow_duplicate)
        {
            var fresh = Buffs[grade].FindAll(buff => !exception_list.Contains(buff.id) && !gameData.list.Exists(slot => slot.id == buff.id));
            if ((allow_duplicate || fresh.Count == 0 ? Buffs[grade] : fresh).GetRandom() is { } drawn) gameData.list.Add(drawn);
            return this;
        }

        public RouletteGameData End()
        {
            var chances = new Chances<int>();
            for (int slot = 0; slot < gameData.Count; slot++) chances.Push(gameData[slot].chance, slot);
            gameData.index = chances.Get();
            return gameData;
        }
    }
}
