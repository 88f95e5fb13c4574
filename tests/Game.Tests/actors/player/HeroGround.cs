/*
 * Starts the map "ground" with the hero on cell (4, 4) for each derived test, and disposes of it
 * afterwards.
 */
using Engine;

/// <summary>A hero alone on free ground.</summary>
public abstract class HeroGround : IDisposable
{
    protected HeroGround() => Hero = Driver.Put<Player>("warrior", 4, 4);

    protected GameDriver Driver { get; } = GameDriver.Start("ground");
    protected Player Hero { get; }
    protected Vector2Int Cell => Hero.ThisGrid.pos;

    public void Dispose() => Driver.Dispose();
}
