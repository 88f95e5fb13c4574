using System.Collections;
using Engine;

/// <summary>Sends an effect back to the pool when it is over.</summary>
public sealed class AutoReturnToPool : Component
{
    public ReturnCondition condition = ReturnCondition.ParticleSystem;
    /// <summary>In real seconds.</summary>
    public float lifeTime = 2;

    Particles? _particles;

    protected override void Created()
    {
        if (condition != ReturnCondition.ParticleSystem) return;
        _particles = Object.GetInChildren<Particles>(alsoInactive: true);
        if (_particles is null) condition = ReturnCondition.LifeTime;
    }

    protected override void Enabled()
    {
        if (_particles is not null) _particles.Ended += Return;
        if (condition == ReturnCondition.LifeTime) Run(Co_Live());
    }

    protected override void Disabled()
    {
        if (_particles is not null) _particles.Ended -= Return;
    }

    void Return() => Pool.Return(Object);

    IEnumerator Co_Live()
    {
        yield return Wait.RealSeconds(lifeTime);
        Return();
    }

    public enum ReturnCondition
    {
        ParticleSystem = 0,
        LifeTime = 1,
        /// <summary>Its owner returns it.</summary>
        ManualOnly = 2,
    }
}
