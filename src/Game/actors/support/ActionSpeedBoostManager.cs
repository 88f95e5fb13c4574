using Engine;
using OutGame.Auth;

/// <summary>
/// Makes heroes faster for some minutes of play. It is bought in the camp, and its clock starts with the run.
/// </summary>
public sealed partial class ActionSpeedBoostManager : Component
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

    public static bool IsBoostActive() => Boost.Seconds > 0;

    /// <summary>
    /// A second boost fills up the first one. False when today's boosts are used up, or when the present one is still
    /// full.
    /// </summary>
    public static bool TryActivateBoost(BoostUseType useType)
    {
        if (!CanPurchase(useType))
            return false;
        DailyBoosts.Add(useType);
        Begin();
        return true;
    }

    /// <summary>
    /// Keeps a boost that was paid for but couldn't begin, since another one is still full. It begins when that one has
    /// ended.
    /// </summary>
    public static void KeepPaidBoost()
    {
        DailyBoosts.Add(BoostUseType.Gem);
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(PaidKey, store.GetInt(PaidKey) + 1);
        store.Flush();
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

    static bool CanPurchase(BoostUseType useType) => DailyBoosts.Left(useType) > 0 && CanExtendBoostDuration();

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

    /// <summary>The boost that runs. It isn't saved: whoever closes the game loses what is left.</summary>
    sealed class Session
    {
        public event Action? Changed;
        public float Seconds { get; set; }
        public bool IsCounting { get; set; }

        public void Tell() => Changed?.Invoke();
    }
}
