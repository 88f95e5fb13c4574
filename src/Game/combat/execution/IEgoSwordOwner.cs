using System.Numerics;

/// <summary>Is told where a sword that it has sent out lands, at least once for each flight.</summary>
public interface IEgoSwordOwner
{
    /// <param name="hitEnemy">Null when the sword came down without hitting an enemy.</param>
    void NotifyProjectileEnemyHit(ModuleExecutor module, Vector3 hitPosition, Enemy? hitEnemy);
}
