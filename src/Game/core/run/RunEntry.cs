using Audio.BGM;
using Audio.SFX;
using Engine;
using OutGame.Analytics;

/// <summary>Leads out of the camp into a run, once it is paid.</summary>
public sealed class RunEntry(GameManager game)
{
    /// <summary>
    /// Short, since the player wants to play. From the button of the gate to his first step it takes two seconds,
    /// unless a map is shown on the way.
    /// </summary>
    const float CoverSeconds = 0.4f,
        HoldSeconds = 0.05f;

    const float MusicSeconds = 0.5f;

    /// <summary>The id of the run that was paid for. Any other run has to be paid for again.</summary>
    string? _paidRun;

    /// <summary>Scales the reward of a stage that was chosen by its number.</summary>
    public float Scale
    {
        get;
        set => field = Math.Clamp(value, StarSeedReward.LeastScale, 1);
    } = 1;

    /// <summary>What a run with the usual reward costs, in satiety.</summary>
    public static int Price => PriceOf(1);

    bool IsPaid => _paidRun is { Length: > 0 } && _paidRun == SaveLoadDataManager.Instance.ActiveRun.runId;

    /// <summary>What a run costs with as many times the reward, in satiety.</summary>
    public static int PriceOf(int multiplier) => UserCurrencyManager.Rules.stamina.PriceOf(multiplier);

    /// <summary>
    /// Pays for the next run, unless that was done before. If it can't,
    /// <see cref="SatietyPurse.LastError"/> says why.
    /// </summary>
    /// <param name="multiplier">How many times the price, and the reward: 1 or more.</param>
    /// <param name="scale">Scales the reward. Below 1 for a stage that the player has left far behind.</param>
    /// <param name="reason">Noted together with the payment.</param>
    public bool TryPay(int multiplier = 1, float scale = 1, string reason = "stage_clear_entry")
    {
        if (IsPaid)
            return true;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager.Instance.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
        save.EnsureClientRunSessionForNormalRun((int)game.currentPlayerType, "run_entry");
        StageStart.Pin(StageType.None, "run_entry");
        save.ActiveRun.runRewardMultiplier = multiplier;
        save.ActiveRun.runRewardScale = scale;
        int price = PriceOf(multiplier);
        RtOp? entry = RetentionTelemetry.PeekPendingEntryOp()
            ?? RetentionTelemetry.BeginAction(RtAction.DungeonEnter, "normal");
        if (!purse.Runs.TryPay(price, (int)game.currentPlayerType, reason, false, multiplier, scale))
        {
            ReportRefusal(purse, entry, price);
            return false;
        }
        RetentionTelemetry.ReportAction(entry, RtActionPhase.LocalApplied, "applied", null, RtAuthority.LocalPending);
        RetentionTelemetry.SetPendingEntryOp(entry);
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.UseSatiety, price);
        _paidRun = save.ActiveRun.runId;
        return true;
    }

    /// <summary>The server has opened the run that the save holds.</summary>
    public void MarkPaid(int multiplier)
    {
        _paidRun = SaveLoadDataManager.Instance.ActiveRun.runId;
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.UseSatiety, PriceOf(multiplier));
    }

    /// <summary>Leaves the camp for a run, on any way out. Pays for the run if that wasn't done before.</summary>
    public void Leave()
    {
        if (!TryPay())
        {
            TellRefusal(Leave);
            return;
        }
        _paidRun = null;
        CampArrivalFlowManager.Instance.CancelForCampExit("CampToRunDeparture");
        // A player who has chosen his stage on the map isn't shown the map again.
        bool isChosen = SaveLoadDataManager.Instance.ActiveRun.campaignRoute is { IsValid: true };
        Passage.Lead(
            game,
            Begin,
            HoldSeconds,
            Arrive,
            isChosen ? null : StageManager.Instance.GetUpcomingRunStartStage(),
            CoverSeconds
        );
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Sfx.Play(SfxId.World_FloorTransition);
        Bgm.FadeOut(MusicSeconds);
    }

    /// <param name="again">Called when a hungry hero has eaten and can go on.</param>
    /// <param name="price">What that run costs; null for the usual price.</param>
    internal static void TellRefusal(Action? again = null, int? price = null)
    {
        if (UserCurrencyManager.Instance.Stamina.LastError == SatietyPurse.TooLittle)
            PopupCanvasManager.Instance.OpenSatietyChargePopup(again, price ?? Price);
        else
            SystemMessages.Refuse("run.entry_refused", SystemMessages.ShortSeconds);
    }

    static void ReportRefusal(UserCurrencyManager purse, RtOp? entry, int price)
    {
        if (purse.Stamina.LastError == SatietyPurse.TooLittle)
            RetentionTelemetry.ReportLocalBlocked(
                entry,
                RtReason.Insufficient,
                "Satiety",
                price,
                purse.Satiety,
                RetentionTelemetry.ReadSatietyNextRegenAtMs()
            );
        else
            RetentionTelemetry.ReportLocalBlocked(entry, RtReason.NotReady);
    }

    /// <summary>
    /// Builds the first stage under the cover. If anything goes wrong, the player comes home and gets back what he has
    /// paid.
    /// </summary>
    void Begin()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        if (save.ActiveRun.runId.Length == 0)
        {
            // The server has refused the run meanwhile. The hero finds the camp as he left it.
            save.CommitHubPreparationIntoSave(includeBlessings: false);
            game.Home.Restore(wasClosed: false);
            return;
        }
        try
        {
            StageType target = stages.GetUpcomingRunStartStage();
            save.ClearAcquiredKarmaCards();
            game.CampBlessings.Gather(save);
            save.Live.Begin(keepsBlessings: true);
            save.Local.normalRunCount++;
            save.BeginRun();
            CampaignRunObjectiveTracker.BeginRun(save.ActiveRun.campaignRoute);
            game.PlayClock.Begin();
            GameManager.ResetAllPlayersRunStartPassiveState();
            game.Stages.LayCurses();
            ItemManager.Instance.BootFromSave(true);
            game.SetState(GameManager.GameState.InRun);
            game.StageFlow_BeginNewStage(target);
            // The player's other machine hears of this run before he pays for a second one there.
            save.Copies.Want();
            save.SaveRuntimeCheckpointAtGateway(immediate: false);
            game.StartSavedRoom();
            // Otherwise the buttons of the camp would still be seen in the first room.
            FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
            // The hud was hidden while the hero walked through the gate.
            FixedCanvasManager.InstanceOrNone?.ShowFullHud();
            KarmaManager.Instance.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
        }
        catch (Exception problem)
        {
            Log.Error("[run] the stage could not be built", problem);
        }
        if (!game.Stages.HasBegun)
            game.RoomFailure.Abort(0, 0, stages.GetRoom(0), "initial_room_instantiate_failed");
    }

    void Arrive()
    {
        if (game.CurrentState == GameManager.GameState.Camp)
            TellRefusal();
    }
}
