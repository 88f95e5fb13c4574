using System.Numerics;
using Engine;
using Xunit;

public sealed class WorldSpaceCanvasRootTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("results");
    string _told = "";

    WorldSpaceCanvasRoot Canvas => _driver.Find<WorldSpaceCanvasRoot>();
    SceneObject Speaker => _driver.Game.Tree.Root.FindBelow("Speaker");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void There_is_one_bubble_and_it_follows_its_speaker()
    {
        Canvas.ShowSpeechBubble(Speaker, "results.speech", () => _told += "a");
        int first = Canvas.SpeechBubbleGeneration;
        SpeechBubbleUI bubble = Canvas.CurrentSpeechBubble;
        _driver.Step();
        Vector2 before = bubble.bubbleRoot.AreaOnCanvas.Middle;
        Assert.InRange(bubble.messageText.Object.Get<Box>().Size.X, 300, 400);
        Speaker.LocalPosition += new Vector2(1, 0);
        Canvas.Camera.Object.LocalPosition += new Vector2(0, 1);
        _driver.Step();
        Vector2 way = bubble.bubbleRoot.AreaOnCanvas.Middle - before;
        Assert.True(Vector2.Distance(way, new Vector2(1, -1) * Canvas.UnitsPerCell) < 1, $"moved by {way}");

        Canvas.ShowSpeechBubble(Speaker, "Hi", () => _told += "b");
        Assert.Equal(
            ("a", false, true),
            (_told, Canvas.IsShowingSpeechBubbleGeneration(first), Canvas.IsShowingSpeechBubbleGeneration(first + 1))
        );
        _driver.Run(0.75f);
        Assert.False(bubble.clickReadyIndicator.Object.IsActive);
        _driver.Run(0.1f);
        Assert.True(bubble.clickReadyIndicator.Object.IsActive);
        Assert.InRange(bubble.messageText.Object.Get<Box>().Size.X, 20, 100);
        bubble.isLocalized = false;
        Canvas.ShowSpeechBubble(Speaker, "results.speech", null);
        Assert.Equal("results.speech", Canvas.CurrentSpeechBubble.messageText.Value);
        Canvas.ShowSpeechBubble(Speaker, "Bye", Canvas.HideSpeechBubble);
        Canvas.ShowSpeechBubble(Speaker, "Really", null);
        Assert.True(Canvas.HasActiveSpeechBubble);
        Canvas.HideSpeechBubble();
        Canvas.HideSpeechBubble();
        Assert.Equal(("ab", false), (_told, Canvas.HasActiveSpeechBubble));
    }

    [Fact]
    public void Layers_are_made_once_and_things_keep_their_place_in_the_world()
    {
        Box misc = Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc);
        Assert.Equal(("Misc", misc), (misc.Name, Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc)));
        var thing = new SceneObject("Thing") { LocalPosition = new(2, 3) };
        thing.Add(new Box { size = new(10, 10) });
        Canvas.AttachToLayer(thing, WorldSpaceCanvasLayer.Misc, worldPositionStays: true);
        _driver.Step();
        Assert.True(Vector2.Distance(Canvas.Camera.ToCanvas(new(2, 3)), thing.Position) < 0.1f);
        misc.Object.Destroy();
        Assert.True(Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc) is { IsAlive: true } another && another != misc);
    }

    [Fact]
    public void A_camera_stays_unless_another_one_takes_over()
    {
        Camera first = new SceneObject("1").Add(new Camera()),
            second = new SceneObject("2").Add(new Camera());
        Canvas.RegisterCamera(first, overrideExisting: false);
        Canvas.RegisterCamera(second, overrideExisting: false);
        Assert.Same(first, Canvas.Camera);
        Canvas.RegisterCamera(second, overrideExisting: true);
        Assert.Same(second, Canvas.Camera);
    }
}
