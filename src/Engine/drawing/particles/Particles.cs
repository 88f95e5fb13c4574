namespace Engine;

/// <summary>An effect in the world. What flies already stays behind when its object moves on.</summary>
public sealed class Particles : Drawn
{
    public required ParticleEffect effect;

    /// <summary>
    /// New particles turn with the object, as for a jet of fire. Smoke rises however its object is turned.
    /// </summary>
    public bool turnsWithObject;

    /// <summary>With a seed the effect looks the same in each game; 0 uses the game's own chance.</summary>
    public int seed;

    bool _hasEnded;

    /// <summary>No new ones come, and the last has gone.</summary>
    public event Action? Ended;

    /// <summary>Stops all particles in mid-air.</summary>
    public bool IsHeld { get; set; }

    /// <summary>Lets pieces of this picture fly instead of what the effect shows.</summary>
    public void ShowShards(Picture of) => Cloud.Pictures = of.Shards;

    /// <summary>No new ones come. Those in the air finish their way.</summary>
    public void Stop() => Cloud.Stop();

    protected override void Enabled()
    {
        base.Enabled();
        Cloud.Restart();
        _hasEnded = false;
    }

    protected override void Update()
    {
        if (IsHeld)
            return;
        Cloud.Step(Object.Delta, Object.Position, turnsWithObject ? Object.Angle : 0);
        if (_hasEnded || !Cloud.IsOver)
            return;
        _hasEnded = true;
        Ended.Tell("particles", this);
    }

    public override void Draw(SpriteList into, in View view) =>
        Cloud.Draw(into, view.Matrix, 1 / Picture.UnitsPerCell, tint);

    ParticleCloud Cloud => field ??= new(effect, seed == 0 ? Game.Of<IChance>() : new SeededChance(seed));
}
