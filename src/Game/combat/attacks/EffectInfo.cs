/// <summary>An additional effect of an attack, and when it happens.</summary>
public struct EffectInfo()
{
    public required BaseEffectModule effectData;
    public EffectTriggerType triggerType;

    /// <summary>In percent.</summary>
    public float effectRate = 100;
    public BaseTargetingModule? targetingData;
}

public enum EffectTriggerType
{
    OnCast = 0,
    OnHit = 1,
    OnCriticalHit = 2,
    OnKill = 3,
    OnHitCharacter = 4,
}
