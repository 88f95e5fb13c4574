/*
 * Adds sounds to the attack flow of PatternBoss and leaves the attacks themselves to it. A warning
 * plays when an attack starts, and Hear picks another sound at each timing. Thunder gets a pair of
 * sounds, ready and fire, whether it belongs to a combo step or to a time-based attack reported by
 * AttackSystem.
 */
using System.Collections;
using Engine;

/// <summary>A boss whose sword, beams and thunder are each announced by a sound of their own.</summary>
public sealed class EnemyVoidKnight : PatternBoss
{
    const string MapThunderName = "Attack_VoidKnight_Map",
        SkillThunderName = "Attack_VoidKnight_SkillAdditional";

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    ) =>
        base.PerformAttackAction(
            attackData,
            () =>
            {
                // Here attackData is still the attack that was asked for. PatternBoss swaps in the
                // random pattern further down, so the main skill has to be compared as well as the
                // patterns.
                if (attackData == mainSkillData || IsBeam(attackData))
                    Sound("beam.ready");
                else if (attackData?.animName == "Attack")
                    Sound("attack.ready");
                else if (attackData?.animName == "Skill")
                    Sound("sword.raise");
                onAttackStart?.Invoke();
            },
            onAttackComplete,
            onAttackTiming
        );

    public override void OnAttackTiming()
    {
        if (AttackInHand is { } attack)
            Hear(attack, attackTimingIndex + 1);
        base.OnAttackTiming();
    }

    protected override void PlayBossIntroWarningSfx()
    {
        Sound("appear");
        base.PlayBossIntroWarningSfx();
    }

    protected override void HandleDeath()
    {
        Sound("die");
        base.HandleDeath();
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Paired with the removal in Disabled, so that a boss who is switched on again doesn't
        // hear each thunder twice.
        AttackSystem.OnTimeBasedAttackTriggered += HearThunder;
    }

    protected override void Disabled()
    {
        AttackSystem.OnTimeBasedAttackTriggered -= HearThunder;
        base.Disabled();
    }

    bool IsBeam(AttackData? attack) => patternAttacks.Contains(attack) || attack?.animName is "Skill2" or "Skill3";

    /// <summary>
    /// Blows count from 1, so timing index 0 arrives as blow 1. For "Skill" that is the stab; a
    /// later blow warns of thunder if a combo step has that timingIndex, and otherwise stays
    /// silent, since WarnOfThunder ignores null.
    /// </summary>
    void Hear(AttackData attack, int blow)
    {
        if (attack.animName == "Attack")
            Sound("attack.fire");
        else if (attack.animName == "Skill" && blow == 1)
            Sound("sword.stab");
        else if (attack.animName == "Skill")
            WarnOfThunder(attack.comboSteps.Find(step => step.timingIndex == blow)?.eventAttackData);
        else if (IsBeam(attack))
            Sound("beam.fire");
    }

    void HearThunder(AttackInstance attack)
    {
        if (attack.Data.Name is MapThunderName or SkillThunderName)
            WarnOfThunder(attack.Data);
    }

    void WarnOfThunder(AttackData? thunder)
    {
        if (thunder is null)
            return;
        Sound("floorThunder.ready");
        Run(Co_Strike(thunder.colliderData.SecondsToHit));
    }

    IEnumerator Co_Strike(float seconds)
    {
        // With zero or negative seconds the strike sounds without a wait.
        if (seconds > 0)
            yield return Wait.Seconds(seconds);
        Sound("floorThunder.fire");
    }

    void Sound(string key) => PlayBossPatternSfx("VoidKnight." + key);
}
