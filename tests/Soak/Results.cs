using Engine;

/// <summary>What a run ends with.</summary>
static class Results
{
    /// <summary>The button that leads on from the one that is shown; null when none waits for it.</summary>
    public static Button? WayOn(GameDriver driver) =>
        driver.Find<TransitionCanvasManager>().resultPanel is { } shown
            ? Array.Find(
                [shown.victoryConfirmButton, shown.defeatConfirmButton, shown.borderBlockadeConfirmButton],
                static button => button is { Object.IsActive: true, isPressable: true }
            )
            : null;

    /// <summary>As somebody who only wants to go again. False when there was nothing to read.</summary>
    public static bool Read(GameDriver driver)
    {
        if (WayOn(driver) is not { } button)
            return false;
        driver.Click(button);
        return true;
    }
}
