using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>All events that the server may run. An event that isn't known here stays hidden.</summary>
public sealed class GenericEventRegistry
{
    // Nothing reads these two: the page of an event is a popup like any other, and its door a guest of the camp.
    public Template? popupPrefab;
    public Template? campButtonPrefab;

    public List<GenericEventResources> resources = [];

    public static GenericEventRegistry Load() =>
        Game.Own(static () =>
            new GenericEventRegistry { resources = [.. Game.Of<Content>().All<GenericEventResources>()] }
        );

    /// <summary>How the event looks here; null if this game doesn't know it.</summary>
    public GenericEventResources? Find(GenericEventStatus status) =>
        TryResolve(status.resourceId, status.currencyItemId, out GenericEventResources? found) ? found : null;

    /// <summary>False also when two events have that name, since it would be unclear which one is meant.</summary>
    public bool TryResolve(
        string? resourceId,
        string? currencyItemId,
        [NotNullWhen(true)] out GenericEventResources? found
    )
    {
        List<GenericEventResources> named = resources.FindAll(one => one.resourceId == resourceId);
        found = named is [var only] && only.Matches(resourceId, currencyItemId) ? only : null;
        return found is not null;
    }

    /// <summary>Whether coins of the event that foes drop count in runs of a mode.</summary>
    /// <param name="mode">A name of <see cref="GameModeType"/>.</param>
    public bool CountsDrops(string resourceId, string mode)
    {
        foreach (GenericEventResources one in resources)
            if (one.resourceId == resourceId && one.DropModes is { Count: > 0 } modes)
                return Enum.TryParse(mode, out GameModeType played) && modes.Contains(played);
        return true;
    }
}
