using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>All events that the server may run. An event that isn't known here stays hidden.</summary>
public sealed class GenericEventRegistry
{
    public Template? popupPrefab;
    public Template? campButtonPrefab;
    public List<GenericEventResources> resources = [];

    public static GenericEventRegistry Load()
    {
        Content content = Game.Of<Content>();
        return new()
        {
            popupPrefab = content.Find<Template>("generic-event-popup"),
            campButtonPrefab = content.Find<Template>("generic-event-camp-button"),
            resources = [.. content.All<GenericEventResources>()],
        };
    }

    /// <summary>False when two have the same name: nobody could say which one is meant.</summary>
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
}
