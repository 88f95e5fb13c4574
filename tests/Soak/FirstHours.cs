/// <summary>
/// New accounts play their first runs, one after another, until one has felled the boss: the hero is as strong as the
/// game makes him, visits what he finds, and spends at home what he brought. A careless bot only strikes, a careful one
/// seldom forgets to look.
/// </summary>
static class FirstHours
{
    [Trial(
        "--first-hours",
        "lets new accounts play up to that many runs until one has won, and tells floor by floor how strong the "
            + "hero is, what he meets and who fells him; with day they stop for nothing but the chest of the daily "
            + "quests, and tell how long it took"
    )]
    public static int Play(int accounts = 1, int runs = 1, int seed = 1, bool careless = false, bool day = false)
    {
        var reached = new List<List<int>>();
        var figures = new FirstHoursFigures();
        var wrong = new Findings();
        for (int number = seed; number < seed + accounts; number++)
        {
            var best = new List<int>();
            reached.Add(best);
            try
            {
                using var account = new FirstAccount(number, !careless, figures, wrong);
                if (day)
                    account.PlayDay(runs, best);
                else
                    account.PlayUntilWon(runs, best);
            }
            catch (Exception problem)
            {
                wrong.Add($"account {number}: {(problem is TimeoutException ? problem.Message : problem)}");
            }
        }
        Trials.Tell(
            new
            {
                accounts,
                runs,
                seed,
                isCareful = !careless,
                wrong = wrong.Count,
                reached,
                fellers = figures.Fellers,
                chests = figures.QuestLooks,
                floors = figures.Floors,
                rows = figures.Runs,
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }
}
