/// <summary>The theme of one kind of room, which replaces that of the stage there.</summary>
public sealed class RoomTheme : ThemeBase
{
    public required RoomType roomType;
}
