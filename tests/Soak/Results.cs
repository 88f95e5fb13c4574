using Engine;

/// <summary>What a run ends with.</summary>
static class Results
{
    /// <summary>The button that leads on from the one that is shown; null when none waits for it.</summary>
    public static Button? WayOn(GameDriver driver) =>
        Array.Find(
            [
                Panel(driver).victoryConfirmButton,
                Panel(driver).defeatConfirmButton,
                Panel(driver).borderBlockadeConfirmButton,
            ],
            static button => button is { Object.IsActive: true, isPressable: true }
        );

    /// <summary>Goes on at once, if a result is shown.</summary>
    public static void Read(GameDriver driver)
    {
        if (WayOn(driver) is { } button)
            driver.Click(button);
    }

    static ResultPanel Panel(GameDriver driver) => driver.Find<TransitionCanvasManager>().resultPanel;
}
