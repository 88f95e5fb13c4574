/// <summary>When an attack may be used, and the shaking that goes with it.</summary>
public partial class AttackSystem
{
    public const float TimeBasedInitialStartDelaySeconds = 2;
    public const float DefaultCameraShakeDuration = 0.1f;
    public const float DefaultCameraShakeMagnitude = 0.1f;

    /// <summary>An action attack was granted; true for the hold attack of a hero.</summary>
    public event Action<AttackData, bool>? onActionAttackPerformed;
    public event Action<AttackInstance>? OnTimeBasedAttackTriggered;

    /// <summary>Kept for the hero's skill, and called at its end.</summary>
    public Action? onActiveSkillComplete { get; set; }

    public void RequestEventAttack(AttackData? data) { }
    public bool HasRegisteredEventAttack(AttackData? data) => false;

    /// <summary>Starts the cooldown when it is granted; the hits come with the blows of the animation.</summary>
    public bool RequestActionBasedAttack(AttackData? data) => false;

    public List<AttackData> GetAvailableActionAttacks() => [];
    public bool IsExcludedFromPossibleAttack(AttackData? data) => data is null || data.excludeFromPossibleAttack;
    public virtual void PerformAttack(AttackData attackData) { }

    public void ShakeCamera() => ShakeCameraWithIntensity(1);
    public void ShakeCameraWithIntensity(float intensity) => ShakeCameraWithIntensityAndDuration(intensity, DefaultCameraShakeDuration);
    public void ShakeCameraWithIntensityAndDuration(float intensity, float duration) { }

    protected void TellActionAttack(AttackData data, bool isHoldChannelBasicAttack) => onActionAttackPerformed?.Invoke(data, isHoldChannelBasicAttack);
    protected void TellTimeBasedAttack(AttackInstance instance) => OnTimeBasedAttackTriggered?.Invoke(instance);
}
