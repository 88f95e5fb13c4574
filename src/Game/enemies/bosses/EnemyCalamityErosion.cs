using System.Collections;
using Engine;

/// <summary>
/// His attacks hit every other column or row of his room: first those on which the hero stands, and later the others as
/// well.
/// </summary>
public sealed class EnemyCalamityErosion : EnemyBoss
{
    /// <summary>
    /// The columns and rows that the patterns B hit, relative to the cell on which he appeared. The patterns A hit all
    /// others.
    /// </summary>
    static readonly IReadOnlyList<int> Skill1PatternBColumns = [-3, -1, 1, 3],
        Skill2PatternBRows = [-2, -4, -6];

    public required AttackData skill1Attack,
        skill1PatternA,
        skill1PatternB;

    /// <summary>Below this part of his health both patterns come, one after the other.</summary>
    public float skill1DualWaveHpThreshold = 0.5f;
    public float skill1SecondWaveDelay = 1;

    public required AttackData skill2Attack,
        skill2PatternA,
        skill2PatternB;

    public required AttackData skill3Attack;

    /// <summary>Replaces the third skill below that part of his health.</summary>
    public required AttackData skill3LowHpAttack;
    public float skill3LowHpThreshold = 0.3f;

    public required AttackData skill4Attack;

    /// <summary>How many cells he steps towards the hero's side before the attack.</summary>
    public int skill4SideOffset = 1;

    Routine? _waves;

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        // Before the fourth skill he steps towards the hero's side, if he can.
        if (
            attackData == skill4Attack
            && FindSide() is { } side
            && side != ThisGrid
            && FitsOn(side)
            && PerformMoveAction(side, onComplete: () =>
            {
                if (!Strike())
                    onAttackComplete?.Invoke();
            })
        )
            return true;
        return Strike();

        bool Strike() => base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
    }

    public override void OnAttackTiming()
    {
        AttackData? attack = AttackInHand;
        if (attack == skill1Attack || attack == skill2Attack)
        {
            StrikeByPattern(attack);
            return;
        }
        if (attack == skill3Attack && attackTimingIndex == 0 && HealthSystem.HealthRatio < skill3LowHpThreshold)
            activeMainAttack = skill3LowHpAttack;
        base.OnAttackTiming();
    }

    public override string GetBossPatternAttackSfxKey(AttackData attackData, string phase)
    {
        string? own =
            attackData == skill1Attack ? "skill1"
            : attackData == skill2Attack ? "skill2"
            : attackData == skill3Attack ? "skill3"
            : attackData == skill3LowHpAttack ? "skill3LowHp"
            : attackData == skill4Attack ? "skill4"
            : null;
        return own is null ? base.GetBossPatternAttackSfxKey(attackData, phase) : $"CalamityErosion.{own}.{phase}";
    }

    /// <summary>The animation may trigger several hits, but only the first one counts.</summary>
    void StrikeByPattern(AttackData attack)
    {
        PlayBossPatternSfx(GetBossPatternAttackSfxKey(attack, "fire"));
        bool isFirst = attackTimingIndex == 0;
        attackTimingIndex++;
        if (!isFirst)
            return;
        if (attack == skill1Attack)
        {
            _waves?.Stop();
            _waves = Run(Co_Waves());
            return;
        }
        bool isOnSecond = IsHeroOn(Skill2PatternBRows, static (hero, start) => hero.y - start.y);
        AttackSystem.GenerateAttack(isOnSecond ? skill2PatternB : skill2PatternA, this);
    }

    IEnumerator Co_Waves()
    {
        bool isOnSecond = IsHeroOn(Skill1PatternBColumns, static (hero, start) => hero.x - start.x);
        AttackSystem.GenerateAttack(isOnSecond ? skill1PatternB : skill1PatternA, this);
        if (HealthSystem.HealthRatio > skill1DualWaveHpThreshold)
            yield break;
        if (skill1SecondWaveDelay > 0)
            yield return Wait.Seconds(skill1SecondWaveDelay);
        if (IsDie)
            yield break;
        PlayBossPatternSfx("CalamityErosion.skill1.secondWave");
        AttackSystem.GenerateAttack(isOnSecond ? skill1PatternA : skill1PatternB, this);
    }

    bool IsHeroOn(IReadOnlyList<int> lines, Func<Grid, Grid, int> lineOf) =>
        SpawnGrid is { } start
        && GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
        && lines.Contains(lineOf(hero, start));

    Grid? FindSide()
    {
        if (SpawnGrid is not { } start)
            return null;
        int away = (GameManager.Instance.ActivePlayer?.ThisGrid ?? start).x - start.x;
        return Math.Abs(away) > skill4SideOffset
            ? GridRepository.Instance.GetGridAt(start.x + Math.Sign(away) * skill4SideOffset, start.y) ?? start
            : start;
    }
}
