using Engine;

/// <summary>
/// Where a popup lies among the others: in front of them, and never inside a group that belongs to one feature.
/// </summary>
static class PopupOrder
{
    // The second name is misspelt in all screens.
    const string NormalGroup = "NormalPopupGroup",
        SafeAreaGroup = "SafeAreaGruop";

    public static void PlaceInFront(PopupUI popup, SceneObject? previous)
    {
        SceneObject thing = popup.Object;
        // A popup inside the previous one would be hidden together with it.
        bool isInside = thing.Parent == previous;
        if (
            (isInside || popup.PromoteToFrontOnUIManagerStack)
            && ResolveStackParentForPromote(previous) is { } group
            && group != thing.Parent
            && !group.IsIn(thing)
        )
            thing.SetParent(group);
        if (popup.PromoteToFrontOnUIManagerStack)
            thing.Place = int.MaxValue;
    }

    static SceneObject? ResolveStackParentForPromote(SceneObject? previous)
    {
        if (previous?.Parent is not { } parent || !IsExclusiveFeaturePopupGroup(parent))
            return previous?.Parent;
        if (PopupCanvasManager.InstanceOrNone?.GetSafeAreaGroupTransform() is { } safe)
            return safe;
        for (SceneObject? above = parent; above is not null; above = above.Parent)
            if (above.Name is NormalGroup or SafeAreaGroup)
                return above;
        return parent;
    }

    static bool IsExclusiveFeaturePopupGroup(SceneObject group) =>
        group.Name is not (NormalGroup or SafeAreaGroup) && group.Name.EndsWith("PopupGroup", StringComparison.Ordinal);
}
