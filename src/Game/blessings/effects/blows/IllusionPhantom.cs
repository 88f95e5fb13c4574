using System.Numerics;
using Engine;

/// <summary>A copy of the hero that stays where he stood, and repeats his blow until its time is over.</summary>
public sealed class IllusionPhantom : Component
{
    public required Figure figure;

    /// <summary>How long the phantom stays, in the blessings' time.</summary>
    public float seconds = 3;

    Ref<Player> _owner;
    AttackData? _attack;
    Vector3 _way;
    string _clip = "";
    float _period,
        _age,
        _nextStrike;

    public void Initialize(Player owner, AttackData attack, Vector3 way, float secondsBetweenStrikes)
    {
        _owner = owner;
        _attack = attack;
        _way = way;
        _period = secondsBetweenStrikes;
        _age = 0;
        _nextStrike = 0;
        // The phantom plays the hero's own animation of the blow, which also says at which moment it hits.
        const string Blow = "attack";
        _clip = owner.Animator.Replaced.GetValueOrDefault(Blow, Blow);
        figure.picture = owner.Renderer.picture;
        // Figures are drawn looking left.
        figure.Object.LocalScale = new(way.X > 0 && MathF.Abs(way.X) >= MathF.Abs(way.Y) ? -1 : 1, 1);
        Strike();
    }

    protected override void Created() => figure.Raised += Hear;

    protected override void Update()
    {
        _age += BlessingTimeHelper.GetScaledDeltaTime(Clock.Delta);
        if (_owner.Now is not { IsDie: false, IsActive: true } || _age >= seconds)
            Pool.Return(Object);
        else if (_age >= _nextStrike)
            Strike();
    }

    protected override void Disabled() => (_owner, _attack) = (default, null);

    void Strike()
    {
        _nextStrike += _period;
        figure.Play(_clip);
        // No slower than the hero's, and fast enough to end before the next one.
        figure.speed = Math.Max(1, BlessingTimeHelper.GetScaledDeltaTime(figure.Pose.Clip?.Length ?? 0) / _period);
    }

    void Hear(ClipEvent moment)
    {
        if (moment.Raise == "hit" && _owner.Now is { AttackSystem: var attacks } owner)
            attacks.GenerateAttack(_attack, owner, targetingResult: new([new Vector3(Object.Position, 0) + _way]));
    }
}
