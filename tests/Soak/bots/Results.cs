using Engine;

/// <summary>Handles the result that is shown at the end of a run.</summary>
static class Results
{
    /// <summary>The button that leads on from the result; null while none can be pressed.</summary>
    public static Button? WayOn(GameDriver driver) =>
        Array.Find(
            [
                Panel(driver).victoryConfirmButton,
                Panel(driver).defeatConfirmButton,
                Panel(driver).borderBlockadeConfirmButton,
            ],
            static button => button is { Object.IsActive: true, isPressable: true }
        );

    /// <summary>Leaves the result, if one is shown.</summary>
    public static void Read(GameDriver driver)
    {
        if (WayOn(driver) is { } button)
            driver.Click(button);
    }

    static ResultPanel Panel(GameDriver driver) => driver.Find<TransitionCanvasManager>().resultPanel;
}
