/// <summary>
/// The names by which other subjects call what stands in <see cref="SkillCharge"/>, and two that stop what the hero
/// does.
/// </summary>
public sealed partial class PlayerController
{
    public event Action<float, float, int>? OnChargeProgressIncreased
    {
        add => Skill.Increased += value;
        remove => Skill.Increased -= value;
    }

    public bool isCharging => Skill.IsHeld;
    public float MinSkillCastingTime => Skill.StageSeconds;
    public float CurrentTotalChargeProgress => Skill.Total;

    public int GetMaxChargeLevel() => Skill.MostStages;

    public bool IsChargeSkillReadyToRelease() => Skill.CanBeReleased;

    public void AddChargeProgress(float progressDelta) => Skill.Gain(progressDelta);

    public void AddChargeProgressSeconds(float seconds) => Skill.GainSeconds(seconds);

    public void OnGameplayPausedExternally() => FlushInputsAndActions();

    /// <summary>Lets the player steer a hero who has just taken another's place, whatever had locked him.</summary>
    public void EnableInputAfterPartySwap()
    {
        (_canReceiveInput, _externalInputLocked) = (true, false);
        UnlockInputAfterDeathRecovery();
        FlushInputsAndActions();
    }
}
