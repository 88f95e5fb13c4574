/// <summary>
/// Dresses the rooms of each stage whose flag is in stages.
/// </summary>
public sealed class StageTheme : ThemeBase
{
    public required StageTypeWithFlag stages;
}
