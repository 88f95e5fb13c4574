namespace Server;

/// <summary>The runs of an account, and what they have led to.</summary>
sealed class Journey
{
    /// <summary>More than stamina pays for in a week without a line.</summary>
    const int Remembered = 64;

    public List<Run> runs = [];
    /// <summary>Floors on which something could be found; those of a run with a reward multiplier count so many times.</summary>
    public long paidFloors;
    /// <summary>What open runs and those that ended will pay, and was not paid yet.</summary>
    public long rewardLeft;
    /// <summary>Until when the account's time has been used for floors; in milliseconds since 1970.</summary>
    public long walkedUntil;
    public int deathCount, clearCount, chapterClearCount, highestChapterCleared = -1;
    public List<SaveSnapshotBestSurviveFloorEntry> bestFloors = [];
    /// <summary>Grows with each change of what the player has reached.</summary>
    public long version = 1;

    public string Tag => $"{version}";

    public static Journey Of(Account account)
    {
        Journey journey = account.Get<Journey>();
        if (journey.walkedUntil == 0) journey.walkedUntil = account.NowMs;
        return journey;
    }

    public Run? Find(string id) => id.Length == 0 ? null : runs.Find(run => run.id == id);

    public void Open(Account account, Run run)
    {
        runs.Add(run);
        if (runs.Count > Remembered) runs.RemoveAt(0);
        paidFloors += run.floors * run.multiplier;
        rewardLeft += Campaign.StarSeeds(account, run, run.floors);
    }

    /// <summary>False when so many floors can't have been walked by now. A device that was away tells of several runs at once, so what counts is the time since the last of them.</summary>
    public bool TryWalk(Account account, int floors)
    {
        long start = Math.Max(walkedUntil, account.NowMs - account.Economy.longestOfflineDays * GameDays.DayMs);
        long end = start + (long)(floors * account.Economy.fastestFloorSeconds * 1000);
        if (end > account.NowMs) return false;
        walkedUntil = end;
        return true;
    }

    /// <summary>Floors that nobody reached hold nothing.</summary>
    /// <param name="floors">Those that were cleared.</param>
    public void End(Account account, Run run, RunState state, int floors)
    {
        run.state = state;
        version++;
        // Something was found on the way to the hero's end too.
        int seen = state == RunState.Lost ? Math.Min(floors + 1, run.floors) : floors;
        paidFloors -= (run.floors - seen) * run.multiplier;
        rewardLeft = Math.Max(0, rewardLeft - Campaign.StarSeeds(account, run, run.floors) + Campaign.StarSeeds(account, run, floors));
    }

    public void Survived(int stageType, int floor)
    {
        SaveSnapshotBestSurviveFloorEntry? best = bestFloors.Find(one => one.stageType == stageType);
        if (best is null) bestFloors.Add(best = new() { stageType = stageType });
        best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
    }

    public bool TryTakeReward(long amount)
    {
        if (amount > rewardLeft) return false;
        rewardLeft -= amount;
        return true;
    }
}
