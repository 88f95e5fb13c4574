/// <summary>
/// New players play their first runs until one of them defeats the boss. The hero is as strong as the game makes him,
/// visits what he finds, and spends in the camp what he has brought home. A careless player only strikes, a careful one
/// mostly pays attention to warnings.
/// </summary>
static class FirstHours
{
    [Trial(
        "--first-hours",
        "lets new players play up to that many runs until one is won, and reports for each floor how strong "
            + "the hero is, what he meets and who kills him; with --day they only play until the chest of the daily "
            + "quests is open, and report how long it took"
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
        return wrong.Tell(
            new
            {
                accounts,
                runs,
                seed,
                isCareful = !careless,
                reached,
                fellers = figures.Fellers,
                chests = figures.QuestLooks,
                floors = figures.Floors,
                rows = figures.Runs,
            }
        );
    }
}
