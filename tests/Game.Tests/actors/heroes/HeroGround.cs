/// <summary>A real hero alone on plain floor, at the left end of the middle row, looking right.</summary>
public sealed class HeroGround<T> : IDisposable where T : Player
{
    public HeroGround(string template) => Hero = Driver.PutHero<T>(template);

    public GameDriver Driver { get; } = GameDriver.Start("ground").LayFloor(8, 3);
    public T Hero { get; }

    public Grid this[int x] => Driver[x, 1];

    public Enemy Foe(int x) => Driver.PutTarget(x);

    public void Dispose() => Driver.Dispose();
}
