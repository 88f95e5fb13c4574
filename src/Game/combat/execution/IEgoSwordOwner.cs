using System.Numerics;

/// <summary>Wants to know where a sword of its own has landed. It is told at least once for each flight.</summary>
public interface IEgoSwordOwner
{
    /// <param name="hitEnemy">None when it has just come down.</param>
    void NotifyProjectileEnemyHit(ModuleExecutor module, Vector3 hitPosition, Enemy? hitEnemy);
}
