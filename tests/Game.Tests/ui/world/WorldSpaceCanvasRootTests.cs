/*
 * Starts the "results" scene in a game driver, sends speech lines, layers and cameras through the
 * world-space canvas, and checks what a player would see. xUnit makes a new instance of the class
 * for each test, so the driver and the collected text start fresh, and Dispose shuts the driver
 * down. A test calls the canvas, advances time with Step or Run where layout or timing matters,
 * and then reads boxes and flags. What is asserted without a step between must have happened
 * during the call itself.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class WorldSpaceCanvasRootTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("results");
    /// <summary>
    /// The callbacks append a letter here, so one comparison shows which lines have ended, in what
    /// order and how often.
    /// </summary>
    string _told = "";

    WorldSpaceCanvasRoot Canvas => _driver.Find<WorldSpaceCanvasRoot>();
    SceneObject Speaker => _driver.Game.Tree.Root.FindBelow("Speaker");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_bubble_follows_its_speaker_and_the_camera()
    {
        Canvas.ShowSpeechBubble(Speaker, "results.speech", null);
        Box bubble = Canvas.CurrentSpeechBubble.bubbleRoot;
        // The bubble takes its place in this step. Without it the later difference would hold the
        // first placement as well as the two moves.
        _driver.Step();
        Vector2 before = bubble.AreaOnCanvas.Middle;
        Speaker.LocalPosition += new Vector2(1, 0);
        Canvas.Camera.Object.LocalPosition += new Vector2(0, 1);
        _driver.Step();
        Vector2 way = bubble.AreaOnCanvas.Middle - before;
        // The speaker goes one cell right and the camera one cell up, so on the canvas the bubble
        // goes right and down: (1, -1) times the units of a cell, give or take one unit.
        Assert.True(Vector2.Distance(way, new Vector2(1, -1) * Canvas.UnitsPerCell) < 1, $"moved by {way}");
    }

    [Fact]
    public void A_newer_line_replaces_the_one_that_is_read_and_ends_it()
    {
        Canvas.ShowSpeechBubble(Speaker, "results.speech", () => _told += "a");
        int first = Canvas.SpeechBubbleGeneration;
        Canvas.ShowSpeechBubble(Speaker, "Hi", () => _told += "b");
        // No step has run since the second call, so "a" was told within it. The number of the
        // bubble grows by one with a new line, which is why first + 1 names the second.
        Assert.Equal(
            ("a", false, true),
            (_told, Canvas.IsShowingSpeechBubbleGeneration(first), Canvas.IsShowingSpeechBubbleGeneration(first + 1))
        );
        Canvas.HideSpeechBubble();
        // Hiding twice must not end the line twice: the text would then be "abb".
        Canvas.HideSpeechBubble();
        Assert.Equal(("ab", false), (_told, Canvas.HasActiveSpeechBubble));
    }

    [Fact]
    public void A_line_that_ends_the_talk_when_it_is_replaced_leaves_the_next_one_open()
    {
        // The callback of this line hides the bubble and runs while the next line is being shown.
        // It must not close its successor.
        Canvas.ShowSpeechBubble(Speaker, "Bye", Canvas.HideSpeechBubble);
        Canvas.ShowSpeechBubble(Speaker, "Really", null);
        Assert.True(Canvas.HasActiveSpeechBubble);
    }

    [Fact]
    public void The_sign_to_tap_shows_a_finger_or_a_key_from_the_first_moment()
    {
        Canvas.ShowSpeechBubble(Speaker, "Hi", null);
        TapSign sign = Canvas.CurrentSpeechBubble.clickReadyIndicator.Object.Need<TapSign>();
        // Waiting stops at the first step in which the sign is active, so a wrong picture that is
        // put right a moment later would still be caught.
        _driver.StepUntil(() => sign.Object.IsActive, maxSeconds: 1);
        Assert.NotEqual(sign.finger.Object.IsActive, sign.key.Object.IsActive);
    }

    [Fact]
    public void A_bubble_is_as_wide_as_its_words_and_shows_when_it_can_be_tapped_away()
    {
        Canvas.ShowSpeechBubble(Speaker, "results.speech", null);
        SpeechBubbleUI bubble = Canvas.CurrentSpeechBubble;
        _driver.Step();
        Assert.InRange(bubble.messageText.Object.Get<Box>().Size.X, 300, 400);
        Canvas.ShowSpeechBubble(Speaker, "Hi", null);
        // The sign comes between 0.75 and 0.85 seconds after the second line, though the same
        // bubble object already served the first one. The wait must therefore start again with a
        // new line.
        _driver.Run(0.75f);
        Assert.False(bubble.clickReadyIndicator.Object.IsActive);
        _driver.Run(0.1f);
        Assert.True(bubble.clickReadyIndicator.Object.IsActive);
        Assert.InRange(bubble.messageText.Object.Get<Box>().Size.X, 20, 100);
    }

    [Fact]
    public void A_bubble_that_is_not_localised_shows_its_words_as_they_are()
    {
        Canvas.ShowSpeechBubble(Speaker, "results.speech", null);
        Assert.NotEqual("results.speech", Canvas.CurrentSpeechBubble.messageText.Value);
        // The same key is shown before and after this change, so the flag alone accounts for the
        // different text.
        Canvas.CurrentSpeechBubble.isLocalized = false;
        Canvas.ShowSpeechBubble(Speaker, "results.speech", null);
        Assert.Equal("results.speech", Canvas.CurrentSpeechBubble.messageText.Value);
    }

    [Fact]
    public void Layers_are_made_once_and_things_keep_their_place_in_the_world()
    {
        Box misc = Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc);
        Assert.Equal(("Misc", misc), (misc.Name, Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc)));
        var thing = new SceneObject("Thing") { LocalPosition = new(2, 3) };
        thing.Add(new Box { size = new(10, 10) });
        // The thing stands at (2, 3) in the world without a parent. After moving under the canvas
        // it must lie where the camera projects that point.
        Canvas.AttachToLayer(thing, WorldSpaceCanvasLayer.Misc, worldPositionStays: true);
        _driver.Step();
        Assert.True(Vector2.Distance(Canvas.Camera.ToCanvas(new(2, 3)), thing.Position) < 0.1f);
        misc.Object.Destroy();
        // A layer that was destroyed is made anew, so the canvas may not hand out the dead box it
        // made before.
        Assert.True(Canvas.GetLayerRoot(WorldSpaceCanvasLayer.Misc) is { IsAlive: true } another && another != misc);
    }

    [Fact]
    public void A_camera_stays_unless_another_one_takes_over()
    {
        Camera first = new SceneObject("1").Add(new Camera()),
            second = new SceneObject("2").Add(new Camera());
        Canvas.RegisterCamera(first, overrideExisting: false);
        // The first camera was accepted without the override, and this one is refused because a
        // registered camera is in place.
        Canvas.RegisterCamera(second, overrideExisting: false);
        Assert.Same(first, Canvas.Camera);
        Canvas.RegisterCamera(second, overrideExisting: true);
        Assert.Same(second, Canvas.Camera);
    }
}
