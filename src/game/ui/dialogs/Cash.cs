using TOWN;

/// <summary>Paying with cash, which the game's log hears of with its purpose.</summary>
static class Cash
{
    public static void Spend(int count, string purpose, int id, object spender)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: count);
        Log(count, purpose, id, spender);
    }

    /// <summary>For a payment that is for nothing with an id.</summary>
    public static void Spend(int count, string purpose, object spender)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: count);
        Record(count, purpose, spender).Send(immediate: true);
    }

    /// <summary>Lets the price float up from the button by which it was paid.</summary>
    public static void ShowSpent(int count, Engine.SceneObject button)
    {
        UIGameToast.Instance.Begin();
        UIGameToast.Instance.Add((int)KZMType.BlueStone, -count, button);
        UIGameToast.Instance.End();
    }

    public static void Log(int count, string purpose, int id, object spender) =>
        Record(count, purpose, spender).AddID(id).Send(immediate: true);

    /// <summary>The log of a payment that has been made, for the caller to complete and send.</summary>
    public static LogEvent.GameLogItem Record(int count, string purpose, object spender) =>
        LogEvent.GetGameLogItem().AddString("type", "CASH_USE").AddString("event", purpose).AddNumber("count", count)
            .AddNumber("total", USER.User.me.info.Cash).AddClass(spender).AddTimeStamp();

    /// <summary>The same for cash that the player has got.</summary>
    public static LogEvent.GameLogItem Gain(int count, string source, object giver) =>
        Record(count, source, giver).AddString("type", "CASH_OBTAIN");

    /// <summary>Asks whether so much should be paid for something that is missing, and takes it.</summary>
    /// <param name="price">It is reckoned anew once the player agrees: what is missing may have come while he was asked.</param>
    public static void Offer(string icon, Func<int> price, string purpose, int id, object spender, Action paid,
        string title = "380 Buy what is missing", string question = "381 Pay with cash?") => Ask(title, icon, question, price(), () =>
    {
        if (price() is > 0 and var due) Spend(due, purpose, id, spender);
        paid();
    });

    /// <summary>Asks whether so much should be paid for the rest of a wait. It is for <paramref name="yes"/> to take it.</summary>
    public static void AskToFinish(int price, Action yes) => Ask("10 Finish now", "icon_buycheck_01", "11 Finish it at once for cash?", price, yes);

    /// <summary>The same for one more place in a building.</summary>
    public static void AskToAddSlot(int price, Action yes) => Ask("16 More room", "icon_buycheck_02", "17 Open it for this price?", price, yes);

    /// <summary>The same for a shop's new offers.</summary>
    public static void AskToRenew(int price, Action yes) => Ask("12 Change", "icon_buycheck_01", "13 Get new ones for this price?", price, yes);

    /// <summary>The same for more shards of the cards that a shop has already.</summary>
    public static void AskToRestock(int price, Action yes) => Ask("cards.restock", "icon_puzzle", "cards.restock.question", price, yes);

    /// <summary>The same for one more tab or slot of the special storage.</summary>
    public static void AskForRoom(int price, Action yes) => Ask("1335 More space", "icon_buycheck_02", "1336 Add this space?", price, yes);

    static void Ask(string title, string icon, string question, int price, Action yes)
    {
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        UIPopupMessageCurrencySystem.Set(Localization.Get(title), icon, Localization.Get(question), new(KZMType.BlueStone, price), () =>
        {
            if (AssetHelper.CheckCurrency(KZMType.BlueStone, price)) yes();
        });
    }
}
