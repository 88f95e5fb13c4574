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

    /// <summary>The run that the save holds is paid, and hasn't begun yet.</summary>
    internal bool IsPaid => _paidRun is { Length: > 0 } && _paidRun == SaveLoadDataManager.Instance.ActiveRun.runId;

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
        // A player who has chosen his stage on the map isn't shown the map again.
        bool isChosen = SaveLoadDataManager.Instance.ActiveRun.campaignRoute is { IsValid: true };
        game.RunStart.Leave(
            Begin,
            HoldSeconds,
            Arrive,
            isChosen ? null : StageManager.Instance.GetUpcomingRunStartStage(),
            CoverSeconds
        );
        Sfx.Play(SfxId.World_FloorTransition);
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

    void Begin()
    {
        // The server has refused the run meanwhile. The hero finds the camp as he left it.
        if (SaveLoadDataManager.Instance.ActiveRun.runId.Length == 0)
        {
            SaveLoadDataManager.Instance.CommitHubPreparationIntoSave(includeBlessings: false);
            game.Home.Restore(wasClosed: false);
            return;
        }
        game.RunStart.Begin(static () =>
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            GameManager.Instance.CampBlessings.Gather(save);
            save.Local.normalRunCount++;
        });
    }

    void Arrive()
    {
        if (game.CurrentState == GameManager.GameState.Camp)
            TellRefusal();
    }
}
