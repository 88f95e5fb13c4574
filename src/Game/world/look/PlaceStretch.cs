using Engine;

/// <summary>How some floors of a stage differ from the others. What is left out looks as on the other floors.</summary>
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

    /// <param name="place">Changed here, so it must be a copy.</param>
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
