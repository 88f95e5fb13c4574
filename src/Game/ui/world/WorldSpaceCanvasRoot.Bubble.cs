using System.Numerics;
using Engine;

/// <summary>Shows speech bubbles, one at a time.</summary>
public sealed partial class WorldSpaceCanvasRoot
{
    public required Template speechBubblePrefab;

    SpeechBubbleUI? _currentSpeechBubble;

    public SpeechBubbleUI? CurrentSpeechBubble => _currentSpeechBubble is { IsAlive: true } bubble ? bubble : null;

    /// <summary>Grows with each bubble, so that its sender knows whether it is still the one that is read.</summary>
    public int SpeechBubbleGeneration { get; private set; }

    public bool HasActiveSpeechBubble => CurrentSpeechBubble is { Object.IsActive: true };

    public bool IsShowingSpeechBubbleGeneration(int generation) =>
        HasActiveSpeechBubble && generation == SpeechBubbleGeneration;

    /// <param name="onClose">Called when the bubble goes, even if another one takes its place.</param>
    /// <param name="readySeconds">How long it takes until the bubble asks for a tap.</param>
    public void ShowSpeechBubble(
        SceneObject target,
        string message,
        Action? onClose = null,
        float readySeconds = SpeechBubbleUI.ReadySeconds,
        BubblePlace place = BubblePlace.Above
    )
    {
        SpeechBubbleGeneration++;
        CurrentSpeechBubble?.Hide();
        // The callback of the older bubble may have destroyed it.
        _currentSpeechBubble = CurrentSpeechBubble
            ?? speechBubblePrefab.Copy(GetLayerRoot(WorldSpaceCanvasLayer.SpeechBubbles).Object).Need<SpeechBubbleUI>();
        _currentSpeechBubble.Show(target, message, onClose, readySeconds, place);
    }

    public void HideSpeechBubble()
    {
        if (CurrentSpeechBubble is not { } bubble)
            return;
        _currentSpeechBubble = null;
        bubble.Hide();
        bubble.Object.Destroy();
    }

    /// <summary>Closes the speech bubble that the player has clicked on. False when there was none.</summary>
    internal bool TryHideSpeechBubbleAt(Vector2 place)
    {
        if (CurrentSpeechBubble is not { IsOpen: true } words || !words.bubbleRoot.AreaOnCanvas.Contains(place))
            return false;
        HideSpeechBubble();
        return true;
    }
}
