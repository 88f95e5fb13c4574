/*
 * Times layout and drawing of the shop's screens in three states. Standing repeats the same
 * picture, Scrolling moves the goods and runs a step first, and Opening lays a list of 2,000 rows
 * over the shop for one picture. All three end in Draw.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>
/// Layout and drawing of one picture of the shop with its 200 goods, and of a list that has just been opened.
/// </summary>
public class Lists
{
    const float UnitsPerPicture = 30;

    readonly SpriteList _sprites = new();
    readonly string[] _names = [.. Enumerable.Range(0, 2000).Select(i => $"Record {i}")];
    GameDriver _driver = null!; // Started anew by each set-up.
    ScrollView _goods = null!;
    Template _list = null!;

    [GlobalSetup]
    public void SetUp()
    {
        _driver = GameDriver.Start("playground-shop");
        _driver.Run(0.5f);
        _goods = _driver.Find<PlaygroundShop>().goods.Object.NeedInChildren<ScrollView>();
        _list = _driver.Content.Get<Template>("list");
    }

    [GlobalCleanup]
    public void CleanUp() => _driver.Dispose();

    [Benchmark(Description = "A shop with 200 goods, standing, a picture")]
    public void Standing() => Draw();

    /// <summary>
    /// Each call moves the goods on by 30 units. Once the shift has reached the end of the range it
    /// returns to zero, so there is something to scroll however often this is called.
    /// </summary>
    [Benchmark(Description = "The same shop, scrolling")]
    public void Scrolling()
    {
        _goods.MoveTo(
            _goods.content.Shift.Y >= _goods.Range.Y
                ? Vector2.Zero
                : _goods.content.Shift + new Vector2(0, UnitsPerPicture)
        );
        _driver.Game.Step();
        Draw();
    }

    /// <summary>
    /// The copy is destroyed at the end; otherwise lists would pile up on the last canvas and each
    /// call would cost more than the one before.
    /// </summary>
    [Benchmark(Description = "A list of 2,000 rows over it, made and first seen")]
    public void Opening()
    {
        SceneObject list = _list.Copy(_driver.Game.Screens.Canvases[^1].Object);
        list.Need<Rows>().Show(_names, (RowContent row, string name) => row.title.Value = name);
        Draw();
        list.Destroy();
    }

    /// <summary>
    /// Layout comes first, so that the sprites are drawn where the scrolled or new rows now belong.
    /// </summary>
    void Draw()
    {
        _driver.Game.Screens.Layout();
        _sprites.Clear();
        _driver.Game.Screens.Draw(_sprites);
    }
}
