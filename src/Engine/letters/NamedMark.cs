namespace Engine;

/// <summary>A mark that all texts can use: `&lt;NAME&gt;` or `&lt;style=NAME&gt;`.</summary>
[Folder("screens/marks", Many = true)]
public sealed class NamedMark : ContentRecord
{
    public required TextMark mark;
}
