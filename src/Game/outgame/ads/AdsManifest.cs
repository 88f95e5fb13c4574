using Engine;

namespace OutGame.Ads;

/// <summary>Which advertisement is asked for where.</summary>
[Folder("ads")]
public sealed class AdsManifest : ContentRecord, IChecked
{
    public const string ResourceName = "manifest";

    public List<AdPlacementEntry> placements = [];

    /// <summary>Advertisements that earn nothing, for trying out the game.</summary>
    public Dictionary<AdFormat, string> testUnits = [];

    /// <summary>The places that show such advertisements, in the order of the file.</summary>
    public IEnumerable<AdPlacement> PlacesOf(AdFormat format) =>
        placements.Where(entry => entry.format == format).Select(static entry => entry.placement);

    /// <summary>Without its line, a place would never have an advertisement, and the player no reward.</summary>
    public void Check(ContentCheck check)
    {
        foreach (AdPlacement placement in Enum.GetValues<AdPlacement>())
            if (!placements.Exists(entry => entry.placement == placement))
                check.Mistake($"{placement} has no line", nameof(placements));
    }

    /// <summary>Empty, with an error in the log, where no advertisement of that form is meant to be.</summary>
    public string GetAdUnitId(AdPlacement placement, AdFormat format, bool useTestAds)
    {
        string unit =
            placements.Find(entry => entry.placement == placement && entry.format == format) is not { } found ? ""
            : useTestAds ? testUnits.GetValueOrDefault(format, "")
            : found.unitId;
        if (unit.Length == 0)
            Log.Error($"[ads] {placement} has no {format}");
        return unit;
    }
}

public sealed class AdPlacementEntry
{
    public AdPlacement placement;
    public AdFormat format;

    /// <summary>Empty as long as nobody pays for it.</summary>
    public string unitId = "";
}
