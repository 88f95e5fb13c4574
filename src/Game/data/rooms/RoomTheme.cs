/// <summary>In rooms of its kind this theme replaces the stage's.</summary>
public sealed class RoomTheme : ThemeBase
{
    public required RoomType roomType;
}
