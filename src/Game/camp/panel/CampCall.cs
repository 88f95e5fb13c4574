using System.Reflection;

/// <summary>
/// A method of <see cref="CampPanelController"/> that a door calls by its name, where it does more than open a popup.
/// </summary>
public sealed class CampCall
{
    readonly MethodInfo _method;

    CampCall(MethodInfo method) => _method = method;

    public static CampCall Parse(string name) =>
        typeof(CampPanelController).GetMethod(name, []) is { } method
            ? new(method)
            : throw new FormatException($"{nameof(CampPanelController)} has no method {name}");

    public void On(CampPanelController panel) => _method.CreateDelegate<Action>(panel)();
}
