namespace Engine;

/// <summary>One size and colour of the game's type. A screen names a style and never sets sizes of its own.</summary>
[Folder("screens/type", Many = true)]
public sealed class TextStyle : ContentRecord
{
    public required TextLook look;
}
