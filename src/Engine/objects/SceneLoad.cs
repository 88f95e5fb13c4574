namespace Engine;

/// <summary>
/// A scene that is being loaded. While it is held, it waits at nine tenths of its progress, ready to be shown.
/// </summary>
public sealed class SceneLoad(string name, Func<SceneObject> make) : IEnding
{
    const float Ready = 0.9f;

    public string Name => name;
    public float Progress { get; private set; }
    public bool IsHeld { get; set; }
    public bool IsReady => Progress >= Ready;
    public bool IsCancelled { get; private set; }
    public bool HasEnded => IsCancelled || Progress >= 1;

    internal SceneObject? Scene { get; private set; }

    public void Cancel()
    {
        if (HasEnded)
            return;
        IsCancelled = true;
        Scene?.Destroy();
    }

    internal void Finish() => Progress = 1;

    /// <summary>True when this load needs no more steps.</summary>
    internal bool Advance()
    {
        if (IsCancelled)
            return true;
        if (Scene is not null)
            return !IsHeld;
        try
        {
            Scene = make();
        }
        catch (Exception problem)
        {
            IsCancelled = true;
            Log.Error($"[scene] {name} could not be made", problem);
            return true;
        }
        Progress = Ready;
        return false;
    }
}
