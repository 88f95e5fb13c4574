using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>
/// The hero comes home in two ways, whatever has led him there: into a new stay (<see cref="BeginStay"/>), or into the
/// camp as he has left it (<see cref="Restore"/>). <see cref="Return"/> brings him straight into the lobby when a run
/// ends without a result; after a result he wakes at Hazel's (<see cref="CampWaking"/>).
/// </summary>
public sealed class CampReturn(GameManager game)
{
    /// <summary>Called once the hero has arrived.</summary>
    Action? _waiting;
    Routine? _returning;

    public bool IsUnderWay => _returning is { HasEnded: false };
    bool HasArrived => game is { ActivePlayer: not null, CurrentRoom.Type: RoomType.Lobby };

    /// <summary>
    /// What the player had prepared in the camp before he left it for another mode. The next return restores it.
    /// </summary>
    public SaveLoadDataManager.HubPreparationSnapshot? LeftBehind { get; set; }

    /// <summary>Called when the scene is left.</summary>
    public void Forget()
    {
        _returning?.Stop();
        _returning = null;
        LeftBehind = null;
        _waiting = null;
    }

    /// <inheritdoc cref="GameManager.ReturnToCamp"/>
    public void Return(bool expectsPreparation, bool suppressesGift, Action? onCampEntered, bool restoresModes)
    {
        // A second call while the hero is under way waits for the same arrival.
        _waiting += onCampEntered;
        if (IsUnderWay)
            return;
        if (expectsPreparation && LeftBehind is null)
            Log.Warning("[camp] there are no preparations to restore");
        // First of all, so that he comes home whatever fails below.
        _returning = game.Run(Co_Return(restoresModes));
        game.Arrival.SuppressesGift = suppressesGift;
        game.Arrival.News.ComeHome();
        // A run that ended earlier has been settled already.
        if (game.CurrentState != GameManager.GameState.InRun)
            return;
        game.PlayClock.Fold();
        RunSettlement.Begin("camp");
    }

    /// <summary>
    /// Ends the last run and begins a new stay in the camp, with new curses. Only Hazel's guest keeps his karma, and
    /// has used up what she had sold him.
    /// </summary>
    public void BeginStay(int room)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        KarmaManager karma = KarmaManager.Instance;
        bool isAtHazel = room == CampHub.KarmaShop;
        game.Rooms.LeaveStage();
        // Before the reset, which adds to the new purse whatever the shop has granted.
        if (isAtHazel)
            karma.ClearSessionPermanents();
        save.ResetRunProgress(
            saveNow: false,
            startFloor: room,
            keepKarma: isAtHazel,
            karmaShopHubZeroRunCurrency: true
        );
        // Before the curses are drawn, since their number depends on the next stage.
        CampaignProgressService.ClearCompletedActiveRoute();
        CampBlessings.BeginCycle(save);
        karma.Gauge.Keep();
        CampBlessings.RollCurses();
        game.Camp.Build(room);
        save.CommitHubPreparationIntoSave(includeBlessings: false);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Builds the camp as the save has it.</summary>
    /// <param name="wasClosed">
    /// Whether the game was closed in between. Then the temple offers a blessing again, and only blessings that were
    /// bought stay on the board.
    /// </param>
    public void Restore(bool wasClosed, int room = CampHub.Lobby)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.Rooms.LeaveStage();
        save.Progress.currentStage = StageType.Camp;
        save.OverlayCampHubBingoPlacementPersist(save.Player1);
        if (wasClosed)
            save.Camp.Board.BeginAnew();
        save.LoadSaveIntoRuntime();
        game.Camp.Build(room, isRestored: !wasClosed);
    }

    /// <summary>Leads home behind a cover, which opens again even if the camp can't be built.</summary>
    /// <param name="arrive">Builds the camp.</param>
    internal IEnumerator Co_Lead(IEnumerator arrive)
    {
        using var way = new Passage(game);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        using CoverHold cover = covers.Hold();
        bool isCovered = false;
        covers.Results.CoverForCampReturn(() => isCovered = true);
        yield return Wait.Until(() => isCovered);
        try
        {
            yield return arrive;
        }
        finally
        {
            // Also behind a result that he hasn't confirmed, since he may be sent home before he does.
            covers.UncoverGameEntry(TransitionType.Scroll);
            game.EndWayHome();
        }
    }

    IEnumerator Co_Return(bool restoresModes)
    {
        bool hasFailed = false;
        yield return Co_Lead(Routine.Guarded(Co_Arrive(restoresModes), problem =>
            {
                hasFailed = true;
                Log.Error("[camp] the return to the camp failed", problem);
            }));
        Action? arrived = _waiting;
        _waiting = null;
        // A camp that was built only in part can't be played. So the game starts anew, and nobody hears of an arrival.
        // If the hero is missing, EndWayHome has asked for that already, and asking twice changes nothing.
        if (hasFailed && !HasArrived)
            game.BeginAgain();
        else
            arrived.Tell("camp");
    }

    IEnumerator Co_Arrive(bool restoresModes)
    {
        game.AbortBossCinematicsForForfeit();
        game.Rooms.LeaveStage();
        if (LeftBehind is { } left)
        {
            LeftBehind = null;
            SaveLoadDataManager.Instance.RestoreHubPreparationSnapshot(left);
            Restore(wasClosed: false);
        }
        // A developer may have chosen a stage that begins instead.
        else if (!game.Jumps.Run.TryBeginWhereChosen())
        {
            AnalyticsEventManager.Instance.LogReincarnation();
            BeginStay(CampHub.Lobby);
        }
        UserCurrencyManager.Instance.Stamina.Read().Watch("reading the satiety");
        if (restoresModes)
            yield return game.Arrival.Co_PrepareEventModePopupForCampReveal();
    }
}
