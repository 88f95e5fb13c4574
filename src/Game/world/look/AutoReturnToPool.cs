using Engine;

/// <summary>Sends an effect back to the pool when it is over.</summary>
public sealed class AutoReturnToPool : Component
{
    public ReturnCondition condition = ReturnCondition.ParticleSystem;

    /// <summary>In real seconds.</summary>
    public float lifeTime = 2;

    Particles? _particles;
    Action _return = null!; // Set in Created, before anything uses it.
    double _end;

    protected override void Created()
    {
        _return = Return;
        if (condition == ReturnCondition.ParticleSystem)
            _particles = Object.GetInChildren<Particles>(alsoInactive: true);
    }

    protected override void Enabled()
    {
        if (_particles is not null)
            _particles.Ended += _return;
        _end = Clock.RealTime + lifeTime;
    }

    protected override void Disabled()
    {
        if (_particles is not null)
            _particles.Ended -= _return;
    }

    // Not a routine: each hit has such an effect, and a routine allocates.
    protected override void Update()
    {
        if (condition != ReturnCondition.ManualOnly && _particles is null && Clock.IsRealOver(_end))
            Return();
    }

    void Return() => Pool.Return(Object);

    public enum ReturnCondition
    {
        /// <summary>An effect without particles ends after its time.</summary>
        ParticleSystem = 0,
        LifeTime = 1,

        /// <summary>The effect's owner returns it.</summary>
        ManualOnly = 2,
    }
}
