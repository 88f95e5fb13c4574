/// <summary>Every kind of popup there is, so that a new one needs no line in any test.</summary>
public static class EveryPopup
{
    /// <summary>Gets one popup after the other, and makes it where it wasn't there yet.</summary>
    public static IEnumerable<PopupUI> Get() =>
        typeof(PopupUI)
            .Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(PopupUI)) && !type.IsAbstract)
            .Select(type =>
                (PopupUI)typeof(Popups).GetMethod(nameof(Popups.Get)).MakeGenericMethod(type).Invoke(null, null)
            );
}
