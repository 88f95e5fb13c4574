/*
 * Strikes the nearest enemies with tentacles when the skill is released. FindTargets picks them,
 * one roll and one damage figure are made for all, and Lash then shows the tentacle, sets the
 * enemy on fire, deals the damage and pushes it away. Both the fire and the blows can kill, so
 * targets are checked again along the way. TentacleFxFollowAim only draws the arm and has no part
 * in the damage.
 */
using System.Numerics;
using Engine;

public sealed class TentacleTransmutationBuff : BlessBuff
{
    public required float damageRate;

    /// <summary>In cells.</summary>
    public required int range;

    /// <summary>The grade of the fire that each tentacle lights.</summary>
    public required int burnGrade;
    public required Template tentacle;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveTentacleTransmutationEffect(player, instance, this);
}

/// <summary>When the skill is used, burning tentacles strike the nearest enemies and push them back.</summary>
public sealed class ActiveTentacleTransmutationEffect(
    Player player,
    BlessInstance instance,
    TentacleTransmutationBuff buff
) : BlessingEffect(player, instance), IReleaseSkillBlessingEffect
{
    int _targetCount;

    protected override void Begin() { }

    protected override void RecalculateStats() => _targetCount = CountOf(BlessTag.Scale);

    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        // Without a target the icon doesn't flash either.
        if (FindTargets() is not { Count: > 0 } targets)
            return;
        AttributeSystem stats = Hero.AttributeSystem;
        FlashIcon();
        // All tentacles hit equally hard.
        bool isCritical = Game.Of<IChance>().Part() * 100 < stats.GetCalculateStat(StatType.CriticalRate);
        // The damage comes from the hero's stats and not from the released attack. Attack 40 at a
        // rate of 0.5 gives 20, and critical damage of 1.5 makes that 30.
        float power = stats.GetCalculateStat(StatType.Attack) * buff.damageRate;
        if (isCritical)
            power *= stats.GetCalculateStat(StatType.CriticalDamage);
        // Weak heroes still deal 1. Halves are rounded to the even number, so 22.5 becomes 22.
        int damage = Math.Max(1, (int)MathF.Round(power));
        foreach (Enemy enemy in targets)
            // The death of one may have killed the next.
            if (RoomController.IsEnemyValidCombatTarget(enemy))
                Lash(enemy, damage, isCritical);
    }

    void Lash(Enemy enemy, int damage, bool isCritical)
    {
        Vector3 place = new(enemy.Object.Position, 0),
            way = place - Place;
        ObjectPoolManager.Instance.Get(buff.tentacle, Hero.Object).Need<TentacleFxFollowAim>().Bind(enemy.Object);
        enemy.ConditionHandler.AddEffect(StatusType.Burn, buff.burnGrade, Hero, this);
        // The fire may have killed it already.
        if (!RoomController.IsEnemyValidCombatTarget(enemy))
            return;
        // The direction stays zero if enemy and hero share one place, because normalizing a zero
        // vector would give NaN.
        enemy.HealthSystem.TakeDamage(
            new()
            {
                DamageAmount = damage,
                Attacker = Hero.Object,
                Target = enemy,
                IsCritical = isCritical,
                HitPoint = place,
                IncomingDirection = way == default ? default : Vector3.Normalize(way),
            }
        );
        // Bosses, enemies without a cell and enemies with no free cell behind them take the damage
        // but stay where they are.
        if (
            enemy.ThisGrid is { } cell
            && enemy.Object.GetInParents<EnemyBoss>() is null
            && FindPushDestination(cell) is { } free
        )
            enemy.MoveSystem.PushMoveTo(free, Hero);
    }

    /// <summary>The nearest enemies, the closest one first.</summary>
    List<Enemy> FindTargets()
    {
        if (GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return [];
        // The result is copied into a list before the first blow, so deaths during the strikes
        // can't disturb the enumeration. Enemies equally many cells away are ordered by their true
        // distance.
        return
        [
            .. room
                .SpawnedEnemies.Where(enemy =>
                    RoomController.IsEnemyValidCombatTarget(enemy) && Cells(enemy) <= buff.range
                )
                .OrderBy(Cells)
                .ThenBy(Distance)
                .Take(_targetCount),
        ];

        int Cells(Enemy enemy)
        {
            // The larger of the two axes counts, so a diagonal neighbour is 1 cell away, and an
            // enemy 3 across and 2 up is 3 away.
            Vector3 way = Vector3.Abs(CellOf(enemy) - CellOf(Hero));
            return (int)MathF.Round(Math.Max(way.X, way.Y));
        }
        float Distance(Enemy enemy) => Vector2.Distance(enemy.Object.Position, Hero.Object.Position);
    }

    /// <summary>The free neighbouring cell that leads most directly away from the hero. Null if none does.</summary>
    Grid? FindPushDestination(Grid from)
    {
        if (Hero.ThisGrid is not { } own)
            return null;
        // An enemy on the hero's own cell has no direction away from him, so (0, 1) is used;
        // otherwise each side would score 0 and none be chosen.
        Vector2Int away = from == own ? new(0, 1) : new(from.x - own.x, from.y - own.y);
        Grid? best = null;
        int most = 0;
        foreach (Vector2Int side in Grid.Sides)
        {
            // The dot product tells how far a side leads away. With away = (3, 1), side (1, 0)
            // scores 3, (0, 1) scores 1 and (-1, 0) scores -3. As the best score starts at 0,
            // sideways and backward cells are never taken, and of equal ones the first wins.
            int along = side.x * away.x + side.y * away.y;
            if (along > most && GridRepository.Instance.GetGridAt(from.pos + side) is { IsFree: true } cell)
                (best, most) = (cell, along);
        }
        return best;
    }
}
