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
        place.dark = dark ?? place.dark;
        place.torch = torch ?? place.torch;
        place.wall = wall ?? place.wall;
        place.banner = banner ?? place.banner;
        place.floors = floors ?? place.floors;
        place.path = path ?? place.path;
        place.crest = crest ?? place.crest;
        place.beside = beside ?? place.beside;
        place.emblem = emblem ?? place.emblem;
        return place;
    }
}
