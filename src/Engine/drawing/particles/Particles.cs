namespace Engine;

/// <summary>An effect in the world. What flies already stays behind when its object moves on.</summary>
public sealed class Particles : Drawn
{
    public required ParticleEffect effect;

    /// <summary>
    /// Particles fly as their object is turned, for what points somewhere. Smoke knows only up and down.
    /// </summary>
    public bool turnsWithObject;

    /// <summary>Draws its chance from here, the same each time; 0 takes that of the game.</summary>
    public int seed;

    bool _hasEnded;

    /// <summary>No new ones come, and the last has gone.</summary>
    public event Action? Ended;

    /// <summary>All particles hang in the air.</summary>
    public bool IsHeld { get; set; }

    /// <summary>Pieces of that fly, in place of what the effect shows.</summary>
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
