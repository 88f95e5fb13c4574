using System.Numerics;

namespace Engine;

/// <summary>An effect in the world. What flies already stays behind when its object moves on.</summary>
public sealed class Particles : Drawn
{
    public required ParticleEffect effect;

    /// <summary>
    /// They fly as their object is turned, for what points somewhere. Smoke and the like knows only up and down.
    /// </summary>
    public bool turnsWithObject;

    /// <summary>Draws its chance from here, the same each time; 0 takes that of the game.</summary>
    public int seed;

    ParticleCloud? _cloud;

    public event Action? Ended;

    /// <summary>They hang in the air.</summary>
    public bool IsHeld { get; set; }

    /// <summary>Pieces of that fly, in place of what the effect shows.</summary>
    public void ShowShards(Picture of)
    {
        if (_cloud is not null)
            _cloud.Pictures = of.Shards;
    }

    /// <summary>No new ones come. Those in the air finish their way.</summary>
    public void Stop() => _cloud?.Stop();

    protected override void Enabled()
    {
        base.Enabled();
        (_cloud ??= new ParticleCloud(effect, seed == 0 ? Game.Of<IChance>() : new SeededChance(seed))).Restart();
    }

    protected override void Update()
    {
        if (_cloud is null || IsHeld)
            return;
        bool wasOver = _cloud.IsOver;
        _cloud.Step(Object.Delta, Object.Position, turnsWithObject ? Object.Angle : 0);
        if (_cloud.IsOver && !wasOver)
            Ended.Tell("particles", this);
    }

    public override void Draw(SpriteList into, in View view) =>
        _cloud?.Draw(into, view.Matrix, 1 / Picture.UnitsPerCell, tint);
}

/// <summary>The same on a screen, around the middle of its box.</summary>
public sealed class ScreenParticles : Shown
{
    public required ParticleEffect effect;

    ParticleCloud? _cloud;

    protected override void Enabled() => (_cloud ??= new ParticleCloud(effect, Game.Of<IChance>())).Restart();

    protected override void Update() => _cloud?.Step(Object.Delta, Vector2.Zero);

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha) =>
        _cloud?.Draw(into, Matrix3x2.CreateTranslation(area.Middle) * place, 1, tint.WithAlpha(tint.A * alpha));
}
