using Engine;

/// <summary>What a screen shows in the place of its list.</summary>
public enum Face
{
    /// <summary>The list itself.</summary>
    None,
    Waiting,
    Empty,
    Failed,
    Offline,
}

/// <summary>Shows one face at a time, so that a screen is never blank without a word.</summary>
public sealed class Faces : Component
{
    public required Box waiting, empty, broken;
    public required Text why;
    public required Button retry;

    /// <summary>The player asks again after a failure.</summary>
    public event Action? Retried;

    public Face Shown { get; private set; }

    public void Show(Face face)
    {
        Shown = face;
        waiting.Object.IsOn = face == Face.Waiting;
        empty.Object.IsOn = face == Face.Empty;
        broken.Object.IsOn = face is Face.Failed or Face.Offline;
        if (broken.Object.IsOn) why.Show(face == Face.Offline ? "UI_InternetConnectionRequired" : "popup.failed");
    }

    protected override void Created() => retry.Authored += () => Retried?.Invoke();
}
