namespace Server;

/// <summary>The runs of an account, and what they have led to.</summary>
sealed class Journey
{
    /// <summary>Stamina pays for fewer runs in a week without a line.</summary>
    const int Remembered = 64;

    /// <summary>The runs that are open. The others lie apart: every gain reads this record.</summary>
    public List<Run> runs = [];

    /// <summary>
    /// The floors of all runs that have ended. Those of a run with a reward multiplier count so many times.
    /// </summary>
    public long floorsSeen;

    /// <summary>
    /// Star seeds of runs that have ended, and that nobody has taken yet. Below zero when they were taken before.
    /// </summary>
    public long rewardLeft;

    /// <summary>
    /// The moment until which the account's time has been used for floors; in milliseconds since 1970.
    /// </summary>
    public long walkedUntil;
    public int deathCount,
        clearCount,
        chapterClearCount,
        highestChapterCleared = -1;
    public List<SaveSnapshotBestSurviveFloorEntry> bestFloors = [];

    /// <summary>Grows with each change of what the player has reached.</summary>
    public long version = 1;

    public string Tag => $"{version}";

    public static Journey Of(Account account)
    {
        Journey journey = account.Get<Journey>();
        // The first run may have been played without a line.
        if (journey.walkedUntil == 0)
            journey.walkedUntil = account.MadeAtMs;
        account.BringBack(ref journey.walkedUntil, journey);
        return journey;
    }

    public Run? Find(Account account, string id) =>
        id.Length == 0
            ? null
            : runs.Find(run => run.id == id) ?? account.Get<EndedRuns>().runs.Find(run => run.id == id);

    public void Open(Run run)
    {
        runs.Add(run);
        if (runs.Count > Remembered)
            runs.RemoveAt(0);
    }

    /// <summary>
    /// How many floors there were on which something could be found: those that were paid, as far as they can have been
    /// walked by now.
    /// </summary>
    public long FloorsSeen(Account account) =>
        // One floor more counts: something may lie on the one on which the player stands.
        floorsSeen + OpenFloors(Walkable(account) + 1).Sum(open => (long)open.Floors * open.Run.multiplier);

    /// <summary>Uses up the time for so many floors. False when they can't have been walked by now.</summary>
    public bool TryWalk(Account account, int floors)
    {
        if (floors > Walkable(account))
            return false;
        walkedUntil = Start(account) + (long)(floors * account.Economy.fastestFloorSeconds * 1000);
        return true;
    }

    /// <param name="floors">The number of floors that were cleared.</param>
    public void End(Account account, Run run, RunState state, int floors)
    {
        run.state = state;
        run.cleared = 0;
        runs.Remove(run);
        Remember(account, run);
        Count(account, run, floors);
        // Something was found on the way to the hero's end too.
        if (state != RunState.GivenUp)
            floorsSeen += run.multiplier;
    }

    /// <summary>
    /// Counts the floors of an end. The same run may end on another machine too, and what is better there counts
    /// besides.
    /// </summary>
    public void Count(Account account, Run run, int floors)
    {
        version++;
        if (run.cleared < 0)
            return;
        // The last floor, that of the boss or of the hero's end, isn't counted here: the first end of the run adds it.
        floorsSeen += (Math.Min(floors, run.floors - 1) - Math.Min(run.cleared, run.floors - 1)) * run.multiplier;
        rewardLeft += Campaign.StarSeeds(account, run, floors) - Campaign.StarSeeds(account, run, run.cleared);
        run.cleared = floors;
    }

    /// <summary>Gives up all open runs. Nobody plays them any more, so they pay nothing.</summary>
    public void GiveUpAll(Account account)
    {
        foreach (Run run in runs.ToArray())
            End(account, run, RunState.GivenUp, 0);
    }

    /// <summary>Remembers a run that will never be opened.</summary>
    public static void Refuse(Account account, string id) =>
        Remember(account, new Run { id = id, state = RunState.GivenUp });

    public void Survived(int stageType, int floor)
    {
        SaveSnapshotBestSurviveFloorEntry? best = bestFloors.Find(one => one.stageType == stageType);
        if (best is null)
        {
            best = new() { stageType = stageType };
            bestFloors.Add(best);
        }
        best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
    }

    /// <summary>Takes star seeds for runs. A device may do so before it tells that the run has ended.</summary>
    public bool TryTakeReward(Account account, long amount)
    {
        long fromOpenRuns = OpenFloors(Walkable(account))
            .Sum(open => (long)Campaign.StarSeeds(account, open.Run, open.Floors));
        if (amount > rewardLeft + fromOpenRuns)
            return false;
        rewardLeft -= amount;
        return true;
    }

    IEnumerable<(Run Run, int Floors)> OpenFloors(long walkable)
    {
        long left = walkable;
        foreach (Run run in runs)
        {
            int floors = (int)Math.Min(left, run.floors);
            left -= floors;
            yield return (run, floors);
        }
    }

    static void Remember(Account account, Run run)
    {
        List<Run> ended = account.Get<EndedRuns>().runs;
        ended.Add(run);
        if (ended.Count > Remembered)
            ended.RemoveAt(0);
    }

    long Walkable(Account account) =>
        (long)((account.NowMs - Start(account)) / (account.Economy.fastestFloorSeconds * 1000));

    /// <summary>
    /// The moment from which floors can have been walked. A device that was away tells of several runs at once, so what
    /// counts is the time since the last of them.
    /// </summary>
    long Start(Account account) =>
        Math.Max(walkedUntil, account.NowMs - account.Economy.longestOfflineDays * GameDays.DayMs);
}

/// <summary>Runs that have ended are remembered, so that a device which tells of one again is understood.</summary>
sealed class EndedRuns
{
    public List<Run> runs = [];
}
