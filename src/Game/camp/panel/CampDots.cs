/// <summary>
/// Behind which doors of the camp something waits. A subject says it whenever that changes:
/// `Game.Own&lt;CampDots&gt;().Set("wishes", true)`.
/// </summary>
public sealed class CampDots
{
    readonly HashSet<string> _waiting = [];

    /// <summary>Names of the doors of the drawer whose dots he has seen there.</summary>
    public HashSet<string> SeenInDrawer { get; } = [];

    public event Action? Changed;

    /// <param name="dot">As the door's line in `camp-panel.xml` has it.</param>
    public bool IsWaiting(string dot) => _waiting.Contains(dot);

    public void Set(string dot, bool isWaiting)
    {
        if (isWaiting ? _waiting.Add(dot) : _waiting.Remove(dot))
            Changed?.Invoke();
    }
}
