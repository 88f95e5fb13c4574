/// <summary>
/// Knows behind which doors of the camp something waits. Each subject sets its own dot:
/// `Game.Own&lt;CampDots&gt;().Set("wishes", true)`.
/// </summary>
public sealed class CampDots
{
    readonly HashSet<string> _waiting = [];

    /// <summary>The doors of the drawer whose dots the player has seen there.</summary>
    public HashSet<string> SeenInDrawer { get; } = [];

    public event Action? Changed;

    /// <param name="dot">The name in the door's line in `camp-panel.xml`.</param>
    public bool IsWaiting(string dot) => _waiting.Contains(dot);

    public void Set(string dot, bool isWaiting)
    {
        if (isWaiting ? _waiting.Add(dot) : _waiting.Remove(dot))
            Changed?.Invoke();
    }
}
