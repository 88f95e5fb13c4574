namespace Server;

/// <summary>What an account has had of each event today.</summary>
sealed class EventDays
{
    /// <summary>Today by the name of the event's round.</summary>
    public Dictionary<string, EventDay> today = [];
    public string day = "";

    public static EventDay Of(Account account, EventRound round)
    {
        EventDays own = account.Get<EventDays>();
        if (own.day != account.Day)
        {
            own.today = account.Turn(
                nameof(EventDays),
                own.day,
                account.Day,
                own.today.Where(static one => one.Value.HasAny).ToDictionary()
            );
            own.day = account.Day;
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

    /// <summary>
    /// The wishes that were paid. The same wish again was only not heard; another one comes from a second device.
    /// </summary>
    public string giftRequest = "",
        runRequest = "";

    /// <summary>Coins that foes have dropped.</summary>
    public int drops;

    /// <summary>Keys of the drops that were told one by one.</summary>
    public List<string> dropKeys = [];

    /// <summary>Whether the player has had anything. False while he has only looked.</summary>
    public bool HasAny => isGiftTaken || hasRun || drops > 0;

    /// <param name="isForRun">Whether the run is paid, and not the gift of the day.</param>
    public void Take(bool isForRun, string request)
    {
        if (isForRun)
        {
            isRunPaid = true;
            runRequest = request;
        }
        else
        {
            isGiftTaken = true;
            giftRequest = request;
        }
    }

    /// <returns>How many were added to what the account has: no more than the day allows.</returns>
    public int PayDrops(Account account, EventRound round, int dropped)
    {
        int paid = round.IsPaying(account) ? Math.Clamp(round.Event.dropsADay - drops, 0, Math.Max(0, dropped)) : 0;
        if (paid == 0)
            return 0;
        drops += paid;
        Rewards.Give(account, new() { item = round.Event.currency, count = paid });
        return paid;
    }
}
