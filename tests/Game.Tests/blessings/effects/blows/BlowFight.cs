/// <summary>Blessings that answer what the hero's blows do to foes.</summary>
public abstract class BlowFight(bool isLucky = false) : BlessingFight(isLucky)
{
    protected Enemy Foe(int x, int y, string kind = "sparring-foe") => Driver.Put<Enemy>(kind, x, y);

    /// <param name="attack">Left out, it only touches the foe.</param>
    protected void Strike(Enemy foe, AttackData? attack = null) =>
        Attacks.OnTargetHit(foe.HealthSystem, attack ?? Blow, default, default);
}
