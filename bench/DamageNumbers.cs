/*
 * Times damage numbers from their appearance to their drawing while about 200 are under way. SetUp
 * builds a game with what the numbers need, chooses how long each one lasts, and then calls the
 * benchmark method itself until arrivals and departures balance. Measurement goes on from that
 * state, with the same game and the same _next.
 */
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>200 damage numbers on their way, moved and drawn for one picture of two steps.</summary>
public class DamageNumbers
{
    const int Count = 200,
        StepsInPicture = 2,
        WarmUpPictures = 600;

    readonly SpriteList _sprites = new(),
        _lights = new();
    Game _game = null!; // Made anew by each set-up.
    DamageNumberManager _numbers = null!;
    /// <summary>
    /// Pop and jump together take Count / 2 = 100 steps. With two new numbers in each step that
    /// keeps 200 alive; at 120 steps a second it is about 0.83 s, from which the pop is subtracted
    /// to get the jump.
    /// </summary>
    DamageNumberMotion _motion;
    int _next;

    [GlobalSetup]
    public void SetUp()
    {
        string folder = ContentFolder.Find(),
            baked = PictureBook.FindFolder();
        PictureBook pictures = PictureBook.Load(baked, Path.Combine(folder, "art", "clips"));
        Content content = GameStart.ReadContent(folder, pictures, SoundBook.Load(baked));
        _game = new Game();
        _game.Add<IChance>(new SeededChance(1));
        _game.Add(content);
        _game.Add(new Texts(content));
        _game.Add(new Letters(new Fonts(Path.Combine(folder, "fonts")), new TestSurface(), pictures));
        new SceneObject("Camera").Add<Camera>();
        _numbers = new SceneObject("Numbers").Add(
            new DamageNumberManager { viewPrefab = content.Get<Template>("damage-number") }
        );
        // In each step two numbers appear and two end, so there are always 200.
        _motion = DamageNumberMotion.Default with
        {
            JumpDuration = Count / 2f / Clock.StepsPerSecond - DamageNumberMotion.Default.PopDuration,
        };
        // 600 pictures are 1,200 steps, twelve times the 100 steps that a number lasts, so the
        // count has settled by then.
        for (int i = 0; i < WarmUpPictures; i++)
            Numbers();
        // Fewer than 190 would mean that the benchmark measures less than its name says.
        if (_game.Pool.Outstanding < Count * 0.95f)
            throw new InvalidOperationException($"{_game.Pool.Outstanding} numbers are on their way.");
    }

    [GlobalCleanup]
    public void CleanUp() => _game.Dispose();

    [Benchmark(Description = "200 damage numbers that come and go, a picture")]
    public void Numbers()
    {
        for (int i = 0; i < StepsInPicture; i++)
        {
            for (int hit = 0; hit < 2; hit++)
            {
                // The running number varies place, value and style without chance. For _next = 30
                // the value is 100 + 1110 % 900 = 310.
                _numbers.ShowNumber(
                    new(
                        new(_next % 9, _next % 13, 0),
                        100 + _next * 37 % 900,
                        _next % 8 == 0 ? DamageNumberStyle.Critical : DamageNumberStyle.Normal,
                        MotionSettings: _motion
                    )
                );
                _next++;
            }
            _game.Step();
        }
        // The lists are kept from picture to picture to spare allocations, so the last picture's
        // sprites have to go first.
        _sprites.Clear();
        _lights.Clear();
        _game.Drawing.Draw(_sprites, _lights, new(1080, 1920));
    }
}
