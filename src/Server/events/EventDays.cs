namespace Server;

/// <summary>What the account has received from each event today.</summary>
sealed class EventDays
{
    /// <summary>Today's state of each event, by the id of its round.</summary>
    public Dictionary<string, EventDay> today = [];
    public string day = "";

    public static EventDay Of(Account account, EventRound round) => Of(account, round, account.Day);

    public static EventDay Of(Account account, EventRound round, string day)
    {
        EventDays own = account.Get<EventDays>();
        if (own.day != day)
        {
            own.today = account.Turn(
                nameof(EventDays),
                own.day,
                day,
                own.today.Where(static one => one.Value.HasAny).ToDictionary()
            );
            own.day = day;
        }
        if (!own.today.TryGetValue(round.Id, out EventDay? found))
        {
            found = new();
            own.today.Add(round.Id, found);
        }
        return found;
    }
}

sealed class EventDay
{
    public bool isGiftTaken;

    /// <summary>Whether a run of the event's mode was played to its end.</summary>
    public bool hasRun;
    public bool isRunPaid;

    /// <inheritdoc cref="EventGift.PaidFor"/>
    public string giftRequest = "",
        runRequest = "";

    /// <summary>How many coins dropped by enemies were paid.</summary>
    public int drops;

    /// <summary>The keys of drops that were reported one by one.</summary>
    public List<string> dropKeys = [];

    /// <summary>
    /// Whether the player has received or done anything. It is false if the game has only asked for the state.
    /// </summary>
    public bool HasAny => isGiftTaken || hasRun || drops > 0;

    /// <returns>How many coins were paid, which is limited by the day.</returns>
    public int PayDrops(Account account, EventRound round, int dropped)
    {
        int paid = Math.Clamp(round.Event.dropsADay - drops, 0, Math.Max(0, dropped));
        if (paid == 0)
            return 0;
        drops += paid;
        Rewards.Give(account, new() { item = round.Event.currency, count = paid });
        return paid;
    }
}
