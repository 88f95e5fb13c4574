using Engine;

/// <summary>Stands beside the fallen hero: who struck the last blow.</summary>
public sealed class FellerSign : Component
{
    public required FigureImage figure;
    public required Text who;

    /// <summary>Seen instead when nobody has struck the hero down.</summary>
    public required Box otherwise;

    public void Show(Feller? feller)
    {
        bool isKnown = feller is { Picture: not null, Name: not null };
        Object.IsOn = isKnown;
        otherwise.Object.IsOn = !isKnown;
        if (feller is not { Picture: { } picture, Name: { } name })
            return;
        figure.picture = picture;
        figure.Play(figure.clip);
        who.WriteBy(() => Game.Of<Texts>().Of(name));
    }
}
