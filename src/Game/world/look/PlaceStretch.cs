using Engine;

/// <summary>Some floors of a stage. Whatever is left out is as everywhere in its place.</summary>
public sealed class PlaceStretch
{
    public Color? dark,
        torch;
    public Picture? wall,
        banner;
    public Picture[]? floors,
        path;
    public Template? crest,
        beside,
        emblem;

    /// <param name="place">A copy of its own.</param>
    public PlaceLook Change(PlaceLook place)
    {
        (place.dark, place.torch) = (dark ?? place.dark, torch ?? place.torch);
        (place.wall, place.banner) = (wall ?? place.wall, banner ?? place.banner);
        (place.floors, place.path) = (floors ?? place.floors, path ?? place.path);
        place.crest = crest ?? place.crest;
        place.beside = beside ?? place.beside;
        place.emblem = emblem ?? place.emblem;
        return place;
    }
}
