using System.Reflection;

/// <summary>
/// What a door opens in a way of its own: a method of <see cref="CampPanelController"/>, by its name.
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
