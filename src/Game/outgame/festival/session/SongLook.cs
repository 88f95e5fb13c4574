using Engine;

/// <summary>How a kind of foe is drawn, looked up once: asking a template takes memory.</summary>
sealed class SongLook(MoonCollectEnemyVisual visual)
{
    public MoonCollectEnemyVisual Visual => visual;
    public Picture? Picture { get; } = visual.prefab?.Get<Sprite>()?.picture;
    public Clip? Approach => ClipOf(visual.approach);
    public Clip? Death => ClipOf(visual.death);

    Clip? ClipOf(string name) => Picture?.Figure?.Build?.Clips.GetValueOrDefault(name);
}
