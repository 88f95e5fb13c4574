/// <summary>Charts for the battle music of a place, one for each level.</summary>
public sealed class MoonCollectThemeCharts
{
    public StageType theme;
    public MoonCollectRhythmChart[] charts = [];
}
