/*
 * Moves the hero through the camp in stages that the caller strings together. VisitAltars runs its
 * own loop and steps the game until it is done, while GoToGate and GoToLobby make one move a call
 * and must be called again until they return true. SetOut needs the popup at which GoToGate stops.
 * The walker in _feet lives on between calls of GoToGate, and Stop drops it.
 */
using Engine;

/// <summary>Leads the hero through the camp like a sensible player: first to its altars, then to the gate.</summary>
sealed class CampWalk(GameDriver driver, Random chance)
{
    const double LongestVisitSeconds = 20;
    /// <summary>
    /// The goal is chosen at steps 0, 30, 60 and so on; steps spent in popups or pauses count too,
    /// so a choice that falls into one is skipped until the next multiple.
    /// </summary>
    const int StepsBetweenGoals = 30;

    readonly GameManager _game = driver.Find<GameManager>();
    Duelist? _feet;

    public void VisitAltars()
    {
        var visitor = new Visitor(driver, chance) { IsSensible = true };
        Duelist feet = Wake(_game.ActivePlayer);
        double latest = driver.Game.Clock.RealTime + LongestVisitSeconds;
        for (int step = 0; driver.Game.Clock.RealTime < latest; step++, driver.Step())
        {
            if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI or CampaignStageSelectionPopupUI)
                UIManager.Instance.CurrentOpenPopup.Close();
            if (UIManager.Instance.CurrentOpenPopup is not null)
            {
                feet.LetGo();
                visitor.Answer();
                // The loop header still steps the game after this, so popups and pauses can pass,
                // but they use up the visit's time.
                continue;
            }
            if (_game.InGamePlayPauseCheck())
                continue;
            if (step % StepsBetweenGoals == 0)
                feet.Goal = visitor.Goal(_game.CurrentRoom, onlyAltars: true);
            if (feet.Goal is null)
                break;
            feet.Step();
        }
        feet.LetGo();
        driver.Run(0.5f);
    }

    /// <summary>Makes one step towards the gate. True once the game asks which stage to play.</summary>
    public bool GoToGate()
    {
        switch (UIManager.Instance.CurrentOpenPopup)
        {
            case DungeonEnterPopupUI { IsOpen: true } or CampaignStageSelectionPopupUI { IsOpen: true }:
                Stop();
                return true;
            // A KarmaShopPopup matches neither case and stays open; after closing another popup,
            // the same call goes on below.
            case { } popup and not KarmaShopPopup:
                popup.Close();
                break;
        }
        if (_game.InGamePlayPauseCheck())
            return false;
        // With the gate at (5, 8) he walks to (5, 7). Once he stands there, or if another part of
        // this pattern fails, he is sent upwards instead.
        if (
            _game is { ActivePlayer: { } hero, CurrentRoom: { roomData.roomType: RoomType.Lobby } room }
            && room.Object.GetInChildren<StairGate>() is { ThisGrid: { } gate }
            && GridRepository.Instance.GetGridAt(gate.x, gate.y - 1) is { } before
            && hero.ThisGrid != before
        )
        {
            _feet ??= Wake(hero);
            _feet.Goal = before;
            _feet.Step();
            return false;
        }
        // The walker lets go first, so that its keys don't mix with the W pressed next.
        Stop();
        GoUp();
        return false;
    }

    /// <summary>Makes one step towards the hall with the gate. True once the hero is there.</summary>
    public bool GoToLobby()
    {
        if (_game.InGamePlayPauseCheck())
            return false;
        if (_game.CurrentRoom?.roomData.roomType == RoomType.Lobby)
            return true;
        GoUp();
        return false;
    }

    /// <summary>Begins the stage that the gate offers.</summary>
    public void SetOut() =>
        driver.Click(
            UIManager.Instance.CurrentOpenPopup is CampaignStageSelectionPopupUI map
                ? map.enterButton
                : Popups.Get<DungeonEnterPopupUI>().enterButton
        );

    /// <summary>Takes all rewards of the daily quests that are ready.</summary>
    public void TakeQuests()
    {
        const float ReadingSeconds = 2;
        driver.Find<PopupCanvasManager>().OpenQuestPopup();
        driver.Run(ReadingSeconds);
        if (driver.Find<DailyQuestUIController>() is { claimAllButton: { isPressable: true } all })
            driver.Click(all);
        driver.Run(ReadingSeconds);
        UIManager.Instance.ForceCloseAll();
        driver.Run(1);
    }

    void Stop()
    {
        _feet?.LetGo();
        _feet = null;
    }

    /// <summary>
    /// Steps the game once between press and release, so that the key is down for a whole step;
    /// callers therefore move the game on by calling this.
    /// </summary>
    void GoUp()
    {
        driver.KeyDown(Key.W);
        driver.Step();
        driver.KeyUp(Key.W);
    }

    /// <summary>
    /// Nothing in this class steps the watch, so a careful walker would need that added, as
    /// Crossing does.
    /// </summary>
    Duelist Wake(Player hero) => new(driver, new WarningWatch(driver, hero), isCareful: false);
}
