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
        if (feller is not { Picture: { } picture, Name: { } name })
        {
            (Object.IsOn, otherwise.Object.IsOn) = (false, true);
            return;
        }
        (Object.IsOn, otherwise.Object.IsOn) = (true, false);
        figure.picture = picture;
        figure.Play(figure.clip);
        who.WriteBy(() => Game.Of<Texts>().Of(name));
    }
}
