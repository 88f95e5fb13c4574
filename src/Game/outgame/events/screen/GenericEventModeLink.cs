using System.Collections;
using Engine;

/// <summary>
/// Leads from an event's page to the event's own entry in the list of special modes. A link is a component on the
/// canvas of the popups.
/// </summary>
public abstract class GenericEventModeLink : Component
{
    const float PatienceSeconds = 2;

    public required GenericEventResources eventResources;

    /// <summary>Tells the player what opens the entry; null when it is open.</summary>
    public virtual string? LockedBy => null;

    /// <summary>Null when the event has no link, or more than one.</summary>
    public static GenericEventModeLink? Find(GenericEventResources? resources)
    {
        GenericEventModeLink? found = null;
        foreach (Component one in PopupCanvasManager.Instance.Object.Components)
        {
            if (one is not GenericEventModeLink link || link.eventResources != resources)
                continue;
            if (found is not null)
                return null;
            found = link;
        }
        return found;
    }

    /// <summary>Opens the list, and the entry as soon as the list knows of it.</summary>
    public void OpenFromShortcut()
    {
        PopupCanvasManager.Instance.OpenEventModePopup();
        Run(Co_OpenWhenReady());
    }

    /// <param name="list">The open list of special modes.</param>
    /// <returns>False while the list isn't ready.</returns>
    protected abstract bool TryOpenEntry(EventModePopupUI list);

    IEnumerator Co_OpenWhenReady()
    {
        for (double end = Clock.RealTime + PatienceSeconds; !Clock.IsRealOver(end); )
        {
            yield return null;
            if (
                PopupCanvasManager.Instance.FindPopup<EventModePopupUI>() is { IsOpen: true } list
                && TryOpenEntry(list)
            )
                yield break;
        }
    }
}
