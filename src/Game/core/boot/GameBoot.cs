using Engine;
using OutGame.Auth;

/// <summary>
/// Loads the save and puts the chosen hero into the camp, or a new player's hero where he learns to play. Until the
/// hero stands there nothing is saved, or a half-built camp would take the place of the whole one in the file.
/// </summary>
sealed class GameBoot(GameManager game)
{
    /// <summary>In the settings, since each new try is a game of its own that knows nothing of the last one.</summary>
    const string FailuresKey = "game.failed_starts";

    /// <summary>How often in a row the game has failed to start.</summary>
    public static int Failures => Game.Of<KeyValueStore>().GetInt(FailuresKey);

    /// <summary>
    /// False when there is no hero in any room. Then this game is lost: it neither plays nor saves, and a new one must
    /// begin.
    /// </summary>
    public bool Try()
    {
        bool isDone = TryBegin();
        KeyValueStore settings = Game.Of<KeyValueStore>();
        settings.SetInt(FailuresKey, isDone ? 0 : Failures + 1);
        settings.Flush();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!isDone)
        {
            save.HoldBackForGood();
            return false;
        }
        if (save.Continues.IsNormalWaiting)
            game.Interrupted.Ask();
        else
            save.SaveAccountSoon();
        game.LessonRecords.Untold.Resume();
        return true;
    }

    bool TryBegin()
    {
        try
        {
            Begin();
            if (
                game is
                {
                    CurrentState: GameManager.GameState.Camp or GameManager.GameState.Tutorial,
                    ActivePlayer.ThisGrid: not null,
                    CurrentRoom.IsAlive: true
                }
            )
                return true;
            Log.Error("[boot] there is no hero in the camp, nor where he learns to play");
        }
        catch (Exception problem)
        {
            Log.Error("[boot] the game could not begin", problem);
        }
        return false;
    }

    void Begin()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.IsInitialized)
            save.InitializeFromLocal();
        using IDisposable held = save.HoldBack();
        ObjectPoolManager.Instance.Initialize();
        game.SyncPlayerTypeFromSave();
        TutorialManager.Instance.RefreshTutorialSteps();
        save.Continues.Take();
        if (ClassicContinue.WasLost(save))
            Game.Own<AccountPassage>().Message = Game.Of<Texts>().Get("continue.challenge_lost");
        ClassicContinue.Note(save);
        game.FirstLessons.ExcuseVeterans(save);
        if (game.FirstLessons.AreDue(save))
        {
            game.FirstLessons.Begin(save);
            return;
        }
        // An interrupted run ends here. If it can go on, Continues has taken a copy above, and the player is asked in
        // the camp.
        if (save.CurrentGameMode is not GameModeType.Normal)
            LeaveSpecialMode(save);
        else if (EmptyRun.IsAtResult(save.ActiveRun))
            game.Waking.Come(hasFallen: save.Player1.isDefeated);
        else if (save.ActiveRun.runInProgress || save.CurrentStage != StageType.Camp)
            LeaveRun(save);
        else
            ComeBackToCamp(save);
    }

    /// <summary>Back into the camp, where the hero has left his own board for the time of the special mode.</summary>
    void LeaveSpecialMode(SaveLoadDataManager save)
    {
        save.ResetRunProgress(
            saveNow: false,
            startFloor: CampHub.Lobby,
            keepKarma: false,
            karmaShopHubZeroRunCurrency: true
        );
        save.Progress.gameMode = GameModeType.Normal;
        game.Home.Restore(wasClosed: true);
    }

    void LeaveRun(SaveLoadDataManager save)
    {
        if (save.ActiveRun.runInProgress)
        {
            save.ActiveRun.inventory.karmaShopPendingCurseRemovals = 0;
            if (Continues.Left(save.ActiveRun) == 0)
                Game.Own<AccountPassage>().Message = Game.Of<Texts>().Get("continue.none_left");
        }
        if (BoughtLevels.AreFelt)
            KarmaManager.Instance.ClearSessionPermanents();
        game.RestartRun(CampHub.Lobby);
    }

    void ComeBackToCamp(SaveLoadDataManager save)
    {
        // A run that was paid but never begun is lost, so the player gets its price back.
        if (save.Identity.MayBePaid)
            UserCurrencyManager.Instance.Runs.GiveBack(floor: 0, next: 0);
        EmptyRun.ForgetIdentity(save.ActiveRun);
        save.Checkpoints.Forget();
        if (CampWaking.IsUnfinished(save))
            game.Waking.ComeBack();
        else
            game.Home.Restore(wasClosed: true);
    }
}
