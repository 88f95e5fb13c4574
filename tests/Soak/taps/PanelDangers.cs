/// <summary>On the page that resets accounts, a single press must never do anything.</summary>
static class PanelDangers
{
    /// <summary>
    /// Next makes one move and returns what went wrong, or null. The first wrong move ends the
    /// trial.
    /// </summary>
    [Trial(
        "--panel-dangers",
        "presses at random where the developer panel resets accounts, and checks that nothing ever happens "
            + "without two presses"
    )]
    public static int Run(int times = 500, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("dim", isDeveloper: true, language: "en");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var danger = new DangerPresses(driver, new Random(seed));
        string? wrong = null;
        int done = 0;
        // The count goes up before the condition is looked at again, so the wrong move is
        // included: if the very first one fails, 1 is told.
        for (; done < times && wrong is null; done++)
            wrong = danger.Next();
        if (wrong is not null)
            Console.Error.WriteLine($"{done}: {wrong}");
        // The number of confirmed presses is only reported and doesn't change the exit code.
        Trials.Tell(
            new
            {
                times = done,
                seed,
                confirmed = danger.Confirmed,
                wrong,
            }
        );
        return wrong is null ? 0 : 1;
    }
}
