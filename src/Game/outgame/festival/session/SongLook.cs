using Engine;

/// <summary>
/// The pictures of a kind of foe. They are looked up before the song, since asking a template allocates.
/// </summary>
sealed class SongLook(MoonCollectEnemyVisual visual)
{
    public MoonCollectEnemyVisual Visual => visual;
    public Picture? Picture { get; } = visual.prefab!.Need<Sprite>().picture; // Checked before the song.
    public Clip? Approach => ClipOf(visual.approach);
    public Clip? Death => ClipOf(visual.death);

    Clip? ClipOf(string name) => Picture?.Figure?.Build?.Clips.GetValueOrDefault(name);
}
