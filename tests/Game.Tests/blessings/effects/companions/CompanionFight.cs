/*
 * Puts the hero into a room before each test and offers foes and light hits to the companion
 * tests.
 */
using Engine;

/// <summary>In a room, since those who hunt ask it for their prey.</summary>
public abstract class CompanionFight : BlessingFight
{
    protected CompanionFight()
    {
        Room = Driver.EnterRoom();
        // Chance criticals would change damage and counts, so the rate is 0 and the recalculation
        // makes that take effect.
        Hero.AttributeSystem.SetBaseStat(StatType.CriticalRate, 0);
        Hero.AttributeSystem.ForceRecalculate();
    }

    protected RoomController Room { get; }

    protected Enemy Foe(int x, int y)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", x, y);
        Room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }

    protected static bool IsHurt(Enemy foe) => foe.HealthSystem.CurrentHp < foe.HealthSystem.MaxHp;

    protected void Strike(Enemy foe) =>
        Attacks.OnTargetHit(foe.HealthSystem, new() { damageRate = 0.1f, isNormalAttack = true }, default, default);
}
