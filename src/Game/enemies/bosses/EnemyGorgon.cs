/*
 * Adds sounds to the boss's attacks and keeps her skills and her timed poison apart.
 * PerformAttackAction wraps the caller's callbacks: the start holds back the timed attacks and
 * begins the wind-up sounds, and the end stops those sounds. In the other direction, WarnOfPoison
 * holds back her own attacks when the poison is triggered. Attacks are recognised by the name in
 * their data, and one field holds the wind-up that is running.
 */
using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// A boss whose skills are announced by sounds. Where new players first meet her, she doesn't have the second one.
/// </summary>
public sealed class EnemyGorgon : EnemyBoss
{
    /// <summary>
    /// These must equal the names in the attack data. An attack with another name gets no sound
    /// here, and a renamed skill or map attack would also lose its extra delay or its warning.
    /// </summary>
    const string Skill1Name = "Attack_Gorgon_Skill",
        Skill2Name = "Attack_Gorgon_Skill2",
        MapAttackName = "Attack_Gorgon_Map",
        Skill1HitName = "Attack_Gorgon_Test",
        Skill2HitName = "Attack_Gorgon_Skill2Side",
        Skill2ForwardHitName = "Attack_Gorgon_Skill2Forward";
    const int StageIndexToDisableSkill2 = 1;
    const float SkillWindupReadySeconds = 0.65f;

    /// <summary>After that skill, what digs itself out still runs along its row for so long.</summary>
    const float DiggerSeconds = 1.2f;

    public required AttackData skill2Attack;

    Routine? _windUp;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        // Comes after the base call has succeeded. If that fails, the attack list is left as it
        // is.
        if (FirstChapter.IsPlayed(StageIndexToDisableSkill2))
            AttackSystem.UnRegisterAttack(AttackType.Action, skill2Attack);
        return true;
    }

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
                // Worked out when the action starts, because CurrentActionDuration is read then.
                // If the first skill takes 2 seconds, the poison waits 3.2 seconds; for another
                // attack of that length it waits 2.
                float after = attackData?.Name == Skill1Name ? DiggerSeconds : 0;
                foreach (AttackData poison in AttackSystem.initTimeBasedAttacks)
                    AttackSystem.KeepWaiting(poison, CurrentActionDuration + after);
                BeginWindUp(attackData?.Name);
                onAttackStart?.Invoke();
            },
            () =>
            {
                // If the action ends within the first 0.65 seconds, the "ready" sound is dropped.
                _windUp?.Stop();
                onAttackComplete?.Invoke();
            },
            onAttackTiming
        );

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        string? key = attackData.Name switch
        {
            MapAttackName => "poisonfloorhit",
            Skill1HitName => "diggerhit",
            Skill2HitName or Skill2ForwardHitName => "snakeeyehit",
            _ => null,
        };
        if (key is not null)
            Sound(key);
    }

    protected override void HandleDeath()
    {
        _windUp?.Stop();
        base.HandleDeath();
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Paired with the removal in Disabled. Without that, a boss enabled a second time would
        // handle each trigger twice.
        AttackSystem.OnTimeBasedAttackTriggered += WarnOfPoison;
    }

    protected override void Disabled()
    {
        AttackSystem.OnTimeBasedAttackTriggered -= WarnOfPoison;
        base.Disabled();
    }

    void BeginWindUp(string? attack)
    {
        // Stops the old wind-up even if the new attack has none, or the "ready" sound of the
        // earlier skill could be heard during it.
        _windUp?.Stop();
        string? skill = attack switch
        {
            Skill1Name => "digger",
            Skill2Name => "snakeeye",
            _ => null,
        };
        if (skill is not null)
            _windUp = Run(Co_WindUp(skill));
    }

    IEnumerator Co_WindUp(string skill)
    {
        // The key is put together from the skill: "digger" plays "diggercharge" now and
        // "diggerready" 0.65 seconds later.
        Sound(skill + "charge");
        yield return Wait.Seconds(SkillWindupReadySeconds);
        Sound(skill + "ready");
    }

    void WarnOfPoison(AttackInstance attack)
    {
        if (attack.Data.Name != MapAttackName)
            return;
        Sound("poisonfloorwarn");
        // Until the poison has come, she would attack the hero on a cell from which no way leads.
        foreach (AttackData own in attacks)
            AttackSystem.KeepWaiting(own, attack.Data.colliderData.SecondsToHit);
    }

    void Sound(string key) => Expect(CharacterAudio.TryPlayGorgonSound(Object, key, Object.Position), key);
}
