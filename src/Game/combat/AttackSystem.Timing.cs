using Engine;

/// <summary>When an attack may be used, and how it shakes the camera.</summary>
public partial class AttackSystem
{
    public const float TimeBasedInitialStartDelaySeconds = 2;
    public const float DefaultCameraShakeDuration = 0.1f;
    public const float DefaultCameraShakeMagnitude = 0.1f;

    readonly List<AttackInstance> _due = [];

    /// <summary>An action attack was granted. The flag is true for the hold attack of a hero.</summary>
    public event Action<AttackData, bool>? onActionAttackPerformed;
    public event Action<AttackInstance>? OnTimeBasedAttackTriggered;

    /// <summary>Called when the hero's skill begins, despite its name.</summary>
    public Action? onActiveSkillComplete { get; set; }

    public void RequestEventAttack(AttackData? data)
    {
        if (Find(_eventBased, data) is not { } instance || !IsReady(instance))
            return;
        GenerateAttack(instance.Data, Owner);
        instance.LastAttackTime = Clock.Time;
    }

    public bool HasRegisteredEventAttack(AttackData? data) => Find(_eventBased, data) is not null;

    /// <summary>Starts the cooldown if the attack is granted. Its hits come later, with the animation.</summary>
    public bool RequestActionBasedAttack(AttackData? data)
    {
        if (Find(_actionBased, data) is not { } instance || !IsReady(instance))
            return false;
        currentActionAttack = instance.Data;
        instance.LastAttackTime = Clock.Time;
        onActionAttackPerformed?.Invoke(
            instance.Data,
            Owner is Player hero && hero.IsHoldChannelBasicAttack(instance.Data)
        );
        return true;
    }

    public List<AttackData> GetAvailableActionAttacks()
    {
        var available = new List<AttackData>();
        GetAvailableActionAttacks(available);
        return available;
    }

    /// <summary>
    /// Fills the caller's list, for those who ask so often that a new list each time would cost too much.
    /// </summary>
    public void GetAvailableActionAttacks(List<AttackData> available)
    {
        available.Clear();
        foreach (AttackInstance instance in _actionBased)
            if (IsReady(instance))
                available.Add(instance.Data);
    }

    public bool IsExcludedFromPossibleAttack(AttackData? data) =>
        data is null
        || data.excludeFromPossibleAttack
        || GetAttackInstance(data) is { SuppressFromPossibleAttack: true };

    /// <summary>Called when an action attack begins. It does nothing here; subclasses may.</summary>
    public virtual void PerformAttack(AttackData attackData) { }

    public void ShakeCamera() => ShakeCameraWithIntensity(1);

    public void ShakeCameraWithIntensity(float intensity) =>
        ShakeCameraWithIntensityAndDuration(intensity, DefaultCameraShakeDuration);

    public void ShakeCameraWithIntensityAndDuration(float intensity, float duration)
    {
        if (intensity > 0)
            GameManager.MainCameraFollow?.ShakeCamera(
                duration > 0 ? duration : DefaultCameraShakeDuration,
                intensity * DefaultCameraShakeMagnitude
            );
    }

    public static bool IsReady(AttackInstance instance) =>
        BlessingTimeHelper.GetScaledElapsedTime(instance.LastAttackTime) >= CooldownOf(instance) - Clock.Slack;

    /// <summary>Keeps an attack from being ready for at least this long, such as while another skill goes on.</summary>
    public void KeepWaiting(AttackData attack, float seconds)
    {
        if (GetAttackInstance(attack) is not { } instance)
            return;
        double latest = Clock.Time - (CooldownOf(instance) - seconds) / BlessingTimeHelper.GlobalTimeScale;
        instance.LastAttackTime = Math.Max(instance.LastAttackTime, latest);
    }

    protected override void Update()
    {
        if (_timeBased.Count == 0 || GameManager.Instance.InGamePlayPauseCheck())
            return;
        if (Owner is Enemy enemy && !enemy.aiMachine.CanProcessAIFrame())
            return;
        // Collected first, since an attack may register others.
        _due.Clear();
        foreach (AttackInstance instance in _timeBased)
            if (IsReady(instance))
                _due.Add(instance);
        foreach (AttackInstance instance in _due)
            try
            {
                OnTimeBasedAttackTriggered?.Invoke(instance);
                GenerateAttack(instance.Data, Owner);
            }
            // Otherwise an attack that throws would be tried again in each step and block those behind it.
            finally
            {
                instance.LastAttackTime = Clock.Time;
            }
    }

    static float CooldownOf(AttackInstance instance) =>
        (instance.Data.cooldown - instance.FinalConstCooldownBonus) * (1 - instance.FinalPercentCooldownBonus);
}
