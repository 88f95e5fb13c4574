/*
 * Casts four attack patterns on cells counted from the boss's own. Cast turns the aim into an
 * offset and chooses the pattern. Three of the patterns are made of columns, which all go through
 * Co_Column, and the soup rain starts one Co_Soup per drop. Both routines mark their cells, wait,
 * show the effect and then call Hit, so the damage goes to whoever stands there at that moment and
 * not to whoever was there at the warning.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss who stays at the far end of his room. His tentacles and drops of soup hit the cells in front of him.
/// </summary>
public sealed class EnemyPotraken : EnemyBoss
{
    /// <summary>
    /// The columns reach this far to either side of the boss, so there are five, from -2 to 2.
    /// </summary>
    internal const int HalfWidth = 2;
    const int SweepColumns = 3;
    static readonly Vector2Int _soupMiddle = new(0, -4);

    /// <summary>Seconds from the warning to the hit.</summary>
    public float attackDelay = 1,
        soupAttackDelay = 0.5f;

    /// <summary>The length of a column, in cells.</summary>
    public int attackRange = 7;
    public float damageMultiplier = 1,
        sweepInterval = 0.2f;
    public int soupRainCount = 20;
    public float soupRainDuration = 2;
    public required Template attackEffectPrefab,
        soupAttackPrefab;

    public enum Pattern
    {
        NormalColumn = 0,
        WidePillar = 1,
        SweepRandom = 2,
        SoupRain = 3,
    }

    public void Cast(Pattern pattern, Vector3 aim)
    {
        // Null if he has no cell or the aim lies on none. The wide attack then spares a column
        // near the middle, and the single column starts right in front of him.
        Vector2Int? offset =
            ThisGrid is { } own && GridRepository.Instance.CellAt(aim) is { } cell ? cell.pos - own.pos : null;
        if (pattern == Pattern.SoupRain)
            CastSoupRain();
        else if (pattern == Pattern.SweepRandom)
            CastSweepAttack(new(0, -1), isLeft: Game.Of<IChance>().Next(0, 2) == 0);
        else if (pattern == Pattern.WidePillar)
            CastWidePillarAttack(PickRandomWidePillarExcludeNearPlayer(offset ?? default));
        else
            CastColumnAttack(offset ?? new(0, -1));
    }

    // All offsets are relative to the cell of the boss.

    public void CastColumnAttack(Vector2Int offset) => CastColumn(offset, isHeard: true, attackDelay);

    /// <summary>Hits all columns in front of the boss except one.</summary>
    public void CastWidePillarAttack(Vector2Int excludeOffset)
    {
        // The columns strike together, so just the first one cast is heard, whichever it is when
        // -2 is the one left out.
        bool isHeard = true;
        // The whole offset is compared, so the excluded one must have y -1. For (1, -1), columns
        // -2, -1, 0 and 2 are hit; with any other y, none is spared.
        for (int x = -HalfWidth; x <= HalfWidth; x++)
            if (new Vector2Int(x, -1) != excludeOffset)
            {
                CastColumn(new(x, -1), isHeard, attackDelay);
                isHeard = false;
            }
    }

    /// <summary>Picks the column that stays safe: that of the hero, or one next to him.</summary>
    public static Vector2Int PickRandomWidePillarExcludeNearPlayer(Vector2Int playerRelToBoss)
    {
        // A hero outside the columns counts as standing in the outermost one. The upper bound of
        // Next is exclusive, hence the + 1: x 0 gives -1, 0 or 1, and x 2 gives 1 or 2.
        int x = Math.Clamp(playerRelToBoss.x, -HalfWidth, HalfWidth);
        return new(Game.Of<IChance>().Next(Math.Max(-HalfWidth, x - 1), Math.Min(HalfWidth, x + 1) + 1), -1);
    }

    /// <summary>
    /// Hits several columns one after the other. All of them are marked at once, or the hero might flee into the next
    /// one.
    /// </summary>
    public void CastSweepAttack(Vector2Int startOffset, bool isLeft)
    {
        // From x 0 to the left, columns 0, -1 and -2 are hit after 1, 1.2 and 1.4 seconds. The
        // routines all start now and differ in their delay, which is what marks the columns
        // together.
        for (int i = 0; i < SweepColumns; i++)
            CastColumn(
                startOffset + new Vector2Int(isLeft ? -i : i, 0),
                isHeard: true,
                attackDelay + i * sweepInterval
            );
    }

    public void CastSoupRain()
    {
        if (!IsDie)
            Run(Co_SoupRain());
    }

    protected override IEnumerator Co_PlayBossIntro(FixedCanvasManager fixedCanvas)
    {
        PlayBossPatternSfx("Potraken.appear");
        return base.Co_PlayBossIntro(fixedCanvas);
    }

    void CastColumn(Vector2Int offset, bool isHeard, float delay)
    {
        if (!IsDie)
            Run(Co_Column(offset, isHeard, delay));
    }

    IEnumerator Co_Column(Vector2Int offset, bool isHeard, float delay)
    {
        if (ThisGrid is not { } own)
            yield break;
        var column = new List<Grid>();
        // Goes from the offset away from the boss. Offset (1, -3) with range 7 covers y -3 to -9,
        // and places without a cell are left out. The list is fixed before the wait, so the marked
        // cells are the ones hit.
        for (int y = 0; y < attackRange; y++)
            if (CellAt(own, offset - new Vector2Int(0, y)) is { } cell)
                column.Add(cell);
        if (isHeard)
            PlayBossPatternSfx("Potraken.tenta.ready");
        foreach (Grid cell in column)
            DangerArea.Show(cell, delay, isHeavy: IsHeavy(damageMultiplier));
        yield return Wait.Seconds(delay);
        // Only the effect and its sound need the first cell. If there is none, the rest of the
        // column is still hit.
        if (CellAt(own, offset) is { } start)
        {
            if (isHeard)
                PlayBossPatternSfx("Potraken.tenta.attack", PlaceOf(start));
            Pool.Get(attackEffectPrefab, PlaceOf(start));
        }
        foreach (Grid cell in column)
            Hit(cell);
    }

    IEnumerator Co_SoupRain()
    {
        IChance chance = Game.Of<IChance>();
        // With the default values a drop starts every 0.1 seconds and lands 0.5 seconds later, so
        // several are on their way at once. Each picks its cell by itself, from x -2 to 2 and y -6
        // to -2, and two may pick the same one. His death ends the series.
        for (int i = 0; i < soupRainCount && !IsDie; i++)
        {
            Run(
                Co_Soup(
                    _soupMiddle
                        + new Vector2Int(chance.Next(-HalfWidth, HalfWidth + 1), chance.Next(-HalfWidth, HalfWidth + 1))
                )
            );
            yield return Wait.Seconds(soupRainDuration / soupRainCount);
        }
    }

    IEnumerator Co_Soup(Vector2Int offset)
    {
        if (ThisGrid is not { } own || CellAt(own, offset) is not { } cell)
            yield break;
        PlayBossPatternSfx("Potraken.bubble.fire", PlaceOf(cell));
        DangerArea.Show(cell, soupAttackDelay, isHeavy: IsHeavy(damageMultiplier));
        yield return Wait.Seconds(soupAttackDelay);
        PlayBossPatternSfx("Potraken.bubble.landing", PlaceOf(cell));
        Pool.Get(soupAttackPrefab, PlaceOf(cell));
        Hit(cell);
    }

    void Hit(Grid cell)
    {
        // Empty cells and members of his own faction take no damage.
        if (StruckOn(cell) is not { HealthSystem: var health } struck || health.Faction == HealthSystem.Faction)
            return;
        // The cast cuts off the fraction: 7.5 becomes 7.
        health.TakeDamage(
            new DamageInfo
            {
                DamageAmount = (int)(AttackDamage * damageMultiplier),
                Attacker = Object,
                HitPoint = cell.vector3Pos,
                Target = struck,
            }
        );
    }

    static Grid? CellAt(Grid own, Vector2Int offset) => GridRepository.Instance.GetGridAt(own.pos + offset);
}
