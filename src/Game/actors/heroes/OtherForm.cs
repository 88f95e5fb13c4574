using Engine;

/// <summary>How a hero looks in its second form. Each skin has one of its own.</summary>
public sealed class OtherForm
{
    public required Picture picture,
        becomes;

    /// <summary>The second form of that picture; the picture itself when it has none.</summary>
    public static Picture? Of(List<OtherForm> forms, Picture? now) =>
        forms.Find(form => form.picture == now)?.becomes ?? now;
}
