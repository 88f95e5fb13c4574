using Engine;
using OutGame.Auth;

/// <summary>
/// Makes heroes faster for some minutes of play. It is bought in the camp, and its clock starts with the run.
/// </summary>
public sealed class ActionSpeedBoostManager : Component
{
    const float PollSeconds = 0.25f;

    /// <summary>A boost that has lost no more than this counts as full, and can't be renewed yet.</summary>
    const float LeastMissingSeconds = 0.5f;

    double _next;

    public enum BoostUseType
    {
        Ad = 0,
        Gem = 1,
    }

    public static event Action? OnBoostStateChanged
    {
        add => Boost.Changed += value;
        remove => Boost.Changed -= value;
    }

    static string PaidKey => "ActionSpeedBoost.Paid." + AuthRuntimeContext.Uid;
    static Economy Rules => UserCurrencyManager.Rules;
    static Session Boost => Game.Own<Session>();
    static LocalData Uses => SaveLoadDataManager.Instance.Local;

    public static bool IsBoostActive() => Boost.Seconds > 0;

    public static bool IsAtFullDuration() => Boost.Seconds >= Rules.speedBoostSeconds - LeastMissingSeconds;

    public static bool CanExtendBoostDuration() => !IsAtFullDuration();

    public static double GetRemainingSeconds() => Boost.Seconds;

    public static TimeSpan GetRemainingTime() => TimeSpan.FromSeconds(Boost.Seconds);

    /// <summary>Minutes and seconds.</summary>
    public static string GetRemainingTimeText() => $"{(int)Boost.Seconds / 60:00}:{(int)Boost.Seconds % 60:00}";

    public static string GetAdDailyUseCountText() => $"{GetAdUseCountToday()}/{Rules.freeSpeedBoostsADay}";

    public static string GetGemDailyUseCountText() => $"{GetGemUseCountToday()}/{Rules.paidSpeedBoostsADay}";

    public static int GetRemainingAdUses() => Math.Max(0, Rules.freeSpeedBoostsADay - GetAdUseCountToday());

    public static int GetRemainingGemUses() => Math.Max(0, Rules.paidSpeedBoostsADay - GetGemUseCountToday());

    public static bool CanUseAdBoost() => GetRemainingAdUses() > 0;

    public static bool CanUseGemBoost() => GetRemainingGemUses() > 0;

    // Asked before anything is paid or watched, so that nobody pays for a boost that is then refused.
    public static bool CanPurchaseAdBoost() => CanUseAdBoost() && CanExtendBoostDuration();

    public static bool CanPurchaseGemBoost() => CanUseGemBoost() && CanExtendBoostDuration();

    public static int GetAdUseCountToday()
    {
        EnsureDailyReset(saveIfChanged: false);
        return Math.Max(0, Uses.dailyActionSpeedBoostAdCount);
    }

    public static int GetGemUseCountToday()
    {
        EnsureDailyReset(saveIfChanged: false);
        return Math.Max(0, Uses.dailyActionSpeedBoostGemCount);
    }

    public static void EnsureDailyReset(bool saveIfChanged)
    {
        if (Uses.actionSpeedBoostLastResetDate == DailyResetPolicy.LocalDayKey())
            return;
        Uses.actionSpeedBoostLastResetDate = DailyResetPolicy.LocalDayKey();
        Uses.dailyActionSpeedBoostAdCount = 0;
        Uses.dailyActionSpeedBoostGemCount = 0;
        if (saveIfChanged)
            Save();
    }

    /// <summary>
    /// A second boost fills up the first one. False when today's boosts are used up, or when the present one is still
    /// full.
    /// </summary>
    public static bool TryActivateBoost(BoostUseType useType)
    {
        bool isForGems = useType == BoostUseType.Gem;
        if (isForGems ? !CanPurchaseGemBoost() : !CanPurchaseAdBoost())
            return false;
        if (isForGems)
            Uses.dailyActionSpeedBoostGemCount = GetGemUseCountToday() + 1;
        else
            Uses.dailyActionSpeedBoostAdCount = GetAdUseCountToday() + 1;
        Save();
        Begin();
        return true;
    }

    /// <summary>
    /// Keeps a boost that was paid for but couldn't begin, since another one is still full. It begins when that one has
    /// ended.
    /// </summary>
    public static void KeepPaidBoost()
    {
        Uses.dailyActionSpeedBoostGemCount = GetGemUseCountToday() + 1;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(PaidKey, store.GetInt(PaidKey) + 1);
        store.Flush();
        Save();
    }

    /// <summary>Begins the boost that was kept, unless another still lasts.</summary>
    public static void BeginPaidBoost()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        int paid = store.GetInt(PaidKey);
        if (IsBoostActive() || paid < 1)
            return;
        store.SetInt(PaidKey, paid - 1);
        store.Flush();
        Begin();
    }

    public static void ApplyCurrentBoostModifier(AttributeSystem? stats)
    {
        stats?.RemoveAllModifiersFromSource(Boost, emitDirty: false);
        if (IsBoostActive())
            stats?.AddActionSpeedModifier(new(Rules.speedBoost, ModifierType.Percent, Boost, StatModifierLayer.Meta));
    }

    /// <summary>Counts down in real time. That begins with a run, and then goes on in the camp too.</summary>
    protected override void Update()
    {
        if (!IsBoostActive() || !Clock.IsRealOver(_next))
            return;
        _next = Clock.RealTime + PollSeconds;
        Boost.IsCounting |=
            GameManager.Instance.CurrentState is GameManager.GameState.Tutorial or GameManager.GameState.InRun
            || SaveLoadDataManager.Instance.ActiveRun.runInProgress;
        if (!Boost.IsCounting)
            return;
        int before = (int)Boost.Seconds;
        Boost.Seconds = Math.Max(0, Boost.Seconds - PollSeconds);
        if (!IsBoostActive())
        {
            TellHero();
            BeginPaidBoost();
        }
        else if ((int)Boost.Seconds != before)
            Boost.Tell();
    }

    static void Begin()
    {
        Boost.Seconds = Rules.speedBoostSeconds;
        Boost.IsCounting = false;
        TellHero();
    }

    static void TellHero()
    {
        if (GameManager.Instance.ActivePlayer?.AttributeSystem is { } stats)
        {
            ApplyCurrentBoostModifier(stats);
            stats.ForceRecalculate();
        }
        Boost.Tell();
    }

    static void Save() => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);

    /// <summary>The boost that runs. It isn't saved: whoever closes the game loses what is left.</summary>
    sealed class Session
    {
        public event Action? Changed;
        public float Seconds { get; set; }
        public bool IsCounting { get; set; }

        public void Tell() => Changed?.Invoke();
    }
}
