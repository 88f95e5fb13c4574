using Engine;

/// <summary>
/// Opens popups by their class. Each is made from its template when it is first asked for, and goes with its scene. The
/// class names the template: a GiveUpPopup stands in give-up-popup.xml, a ResurrectPopupUI in resurrect-popup.xml.
/// </summary>
public static class Popups
{
    public static T Open<T>()
        where T : PopupUI
    {
        T popup = Get<T>();
        popup.Open();
        return popup;
    }

    /// <summary>For a popup that is filled before it opens.</summary>
    public static T Get<T>()
        where T : PopupUI => PopupCanvasManager.Instance.GetPopup<T>();

    internal static Template TemplateOf(Type popup)
    {
        string name = popup.Name.EndsWith("UI", StringComparison.Ordinal) ? popup.Name[..^2] : popup.Name;
        return Game.Of<Content>().Get<Template>(TemplateFormat.FileName(name));
    }
}
