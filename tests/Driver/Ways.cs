using Engine;

/// <summary>Waits for the player between camp and run, and goes there with him.</summary>
public static class Ways
{
    /// <summary>Waits until the first room of a stage stands.</summary>
    public static void WaitForRoom(this GameDriver driver) =>
        driver.StepUntil(static () => GameManager.Instance.CurrentRoomPhase != GameManager.RoomPhase.None, 2);

    /// <summary>Waits until nothing holds play: no popup, no cover, no scene of the story.</summary>
    public static void WaitForPlay(this GameDriver driver) =>
        driver.StepUntil(static () => !GameManager.Instance.InGamePlayPauseCheck(), 15);

    /// <summary>Goes out of the camp into the next run, and waits for its first room.</summary>
    public static void BeginRun(this GameDriver driver)
    {
        GameManager.Instance.OnStageClear();
        driver.StepUntil(static () => Whereabouts.IsInRun, 15);
    }

    /// <summary>Fells all foes of the room, and those that come out of them.</summary>
    public static void ClearRoom(this GameDriver driver) =>
        driver.StepUntil(
            static () =>
            {
                // So many deaths bring cards, and the room would wait behind them.
                UIManager.Instance.ForceCloseAll();
                GameManager.Instance.CurrentRoom?.KillAllEnemies();
                return GameManager.Instance.CurrentRoom is { IsCleared: true };
            },
            20
        );

    /// <summary>Waits until the hero can walk in the camp, and nothing opens by itself any more.</summary>
    public static void WaitForCamp(this GameDriver driver) =>
        driver.StepUntil(static () => Whereabouts.IsFreeInCamp, 10);

    /// <summary>The player has read what karma cards are. Others first press those words away.</summary>
    public static void KnowCards(bool isKnown = true)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt("karma_cards_told", isKnown ? 1 : 0);
        store.FlushSoon();
    }

    /// <summary>Waits until the player is asked whether his old run goes on, and can press an answer.</summary>
    public static void WaitForOldRun(this GameDriver driver)
    {
        driver.StepUntil(static () => Popups.Get<ContinuePopup>().IsOpen, 10);
        driver.Run(1);
    }

    /// <summary>Asked that, he says yes, and comes into the room that he has left.</summary>
    public static void GoOnWithOldRun(this GameDriver driver)
    {
        driver.WaitForOldRun();
        driver.Click(Popups.Get<ContinuePopup>().confirmButton);
        driver.StepUntil(static () => Whereabouts.IsInRun && !GameManager.Instance.InGamePlayPauseCheck(), 15);
    }

    /// <summary>Asked whether the old run goes on, the player says no, and confirms it.</summary>
    public static void GiveUpOldRun(this GameDriver driver)
    {
        driver.Click(Popups.Get<ContinuePopup>().cancelButton);
        driver.StepUntil(static () => Popups.Get<GiveUpPopup>() is { IsOpen: true, canvasGroup.isLocked: false }, 3);
        // A double click answers only the first question.
        driver.Run(0.2f);
        driver.Click(Popups.Get<GiveUpPopup>().confirmButton);
    }
}
