using Engine;

/// <summary>The part of <see cref="ResultPanel"/> that shows one kind of result.</summary>
public abstract class ResultView : Component
{
    const float HeroPopFrom = 0.6f,
        HeroPopSeconds = 0.45f;

    public required Button confirm;
    public required FigureImage hero;

    /// <summary>How long the result takes to come. It can't be confirmed before.</summary>
    internal virtual float EntranceSeconds => 0;

    internal abstract void Show(ShownResult result);

    /// <param name="clip">Null plays the one that the image's file names.</param>
    protected void ShowHero(Picture? picture, string? clip = null)
    {
        hero.picture = picture ?? hero.picture;
        hero.Play(clip ?? hero.clip);
        hero.Object.LocalScale = new(HeroPopFrom);
        hero.Object.ScaleTo(1, HeroPopSeconds).With(Ease.OutBack).InRealTime();
    }
}

/// <inheritdoc/>
public abstract class ResultView<T> : ResultView
    where T : ShownResult
{
    internal sealed override void Show(ShownResult result) => Fill((T)result);

    protected abstract void Fill(T result);
}
