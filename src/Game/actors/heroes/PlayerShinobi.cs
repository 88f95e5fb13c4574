/*
 * Sorts the Shinobi's hits and turns them into further throws. OnAttackHit sends each hit on an
 * enemy down one path: a finisher's hit clears its mark, a skill's hit goes to HitBySkill, and a
 * plain blow that costs health goes to CountBlow, which throws normalSkillAttack once enough have
 * gathered. LetGo throws the first shuriken of a charge, and Co_ThrowMore the others. Two HitWaves
 * decide which hits count, one for blows and one for skills.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Every third blow of the Shinobi also throws steel. A charge throws three shurikens, which can leave shadow marks.
/// The marks and the revival have files of their own.
/// </summary>
public sealed partial class PlayerShinobi : Player, IShadowFinisher
{
    /// <summary>
    /// The first count includes the shuriken that LetGo throws itself. The second is how many skill
    /// hits one normalSkillAttack is worth.
    /// </summary>
    const int SkillShurikenCount = 3,
        NormalSkillShurikenCount = 3;

    /// <summary>
    /// A value that no text shows any more, like the 0 before it. Texts count values by their place, so both must stay.
    /// </summary>
    const int UntoldNumber = 13;
    const float SkillShurikenInterval = 0.12f;

    /// <summary>
    /// With 0 or less, blows throw nothing.
    /// </summary>
    public int stacksRequiredForNormalSkill = 3;
    public required AttackData normalSkillAttack;

    readonly HitWaves _blowWaves = new(),
        _skillWaves = new();
    Routine? _throwing;

    EveryFewBlows Blows => field ??= new(this);

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        // A mark on a foe is left alone here, since its own Co_Wait removes it once the room has
        // changed.
        ForgetCellMarks();
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        _blowWaves.Forget();
        _skillWaves.Forget();
        foreach (AttackData attack in new[] { normalSkillAttack, shadowFinisherAttack })
            AttackSystem.RegisterAttack(AttackType.Event, attack);
        ListenForDeath();
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        ForgetCellMarks();
        Blows.Forget();
        BeginRunWithRevive();
    }

    /// <summary>
    /// The finisher is asked for first, so its hits can't leave new marks. Health is checked before
    /// TryCount, so a hit that costs none doesn't use up its wave.
    /// </summary>
    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (target?.Object.GetInParents<Enemy>() is not { } struck)
            return;
        if (attackData == shadowFinisherAttack)
            MarkIsStruck(struck);
        else if (attackData == chargeAttack || attackData.isSkillAttack)
            HitBySkill(attackData, struck, damageInfo);
        else if (
            attackData != normalSkillAttack
            && IsNormalAttackData(attackData)
            && damageInfo.DamageToHealth > 0
            && _blowWaves.TryCount(attackData, damageInfo.HitWaveSerial)
        )
            CountBlow();
    }

    public override string GetPassiveDescription(string format) =>
        Fill(
            format,
            0,
            Percent(deathReviveHpRatio),
            stacksRequiredForNormalSkill,
            PercentOf(shadowFinisherAttack),
            UntoldNumber,
            PercentOf(normalSkillAttack)
        );

    public override string GetActiveDescription(string format) =>
        Fill(format, SkillShurikenCount, PercentOf(chargeAttack), Percent(markChance), PercentOf(shadowFinisherAttack));

    /// <summary>
    /// At level 5 the text tells what is left after the penalty: a returnPenalty of 0.3 gives
    /// Percent(0.7).
    /// </summary>
    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, Percent(markChance)),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, breakthrough3Hits, breakthrough3GridMarkCount),
            5 => Fill(format, Percent(1 - shadowFinisherAttack.returnPenalty)),
            _ => format,
        };

    protected override void LetGo(AttackData attack)
    {
        if (attack != chargeAttack)
        {
            base.LetGo(attack);
            return;
        }
        // Taking the bonuses out is the way to get a list of them, so they go back in before the
        // first throw. It is empty if there are none.
        AttackInstance instance = AttackSystem.InstanceFor(attack);
        // The first throw uses up the bonuses, but all three are to have them.
        List<AttackModifier> bonuses = instance.ConsumeOneTimeModifiers() ?? [];
        bonuses.ForEach(instance.AddOneTimeModifier);
        base.LetGo(attack);
        // A new charge ends what is left of the last volley.
        _throwing?.Stop();
        _throwing = Run(Co_ThrowMore(instance, Direction, bonuses));
    }

    protected override void Disabled()
    {
        ForgetMarks();
        base.Disabled();
    }

    void CountBlow()
    {
        if (stacksRequiredForNormalSkill <= 0)
            return;
        // One blow can make several throws due; his death ends them. Each throw counts as skill
        // hits at once, whether it strikes or not.
        for (int due = Blows.Add(stacksRequiredForNormalSkill); due > 0 && !IsDie; due--)
        {
            AttackSystem.GenerateAttack(normalSkillAttack, this);
            for (int shuriken = 0; shuriken < NormalSkillShurikenCount; shuriken++)
                CountSkillHit();
        }
    }

    /// <param name="way">In which he threw the first one. He may have turned since.</param>
    IEnumerator Co_ThrowMore(AttackInstance attack, Direction way, List<AttackModifier> bonuses)
    {
        // Starts at 1, as the first one has been thrown.
        for (int thrown = 1; thrown < SkillShurikenCount; thrown++)
        {
            yield return Wait.Seconds(SkillShurikenInterval);
            // Without a cell ahead in that direction, the rest of the volley is dropped.
            if (IsDie || ThisGrid is not { } cell || Ahead(cell, way) is not { } next)
                yield break;
            bonuses.ForEach(attack.AddOneTimeModifier);
            // Aims one cell ahead of where he is seen, even between two cells: at x 2.4, with
            // cells at 2 and 3, the target is 3.4.
            AttackSystem.GenerateAttack(
                attack.Data,
                this,
                targetingResult: new([new Vector3(Object.Position, 0) + next.vector3Pos - cell.vector3Pos])
            );
        }
    }
}
