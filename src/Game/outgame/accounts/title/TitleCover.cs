/*
 * Puts a fade cover over the title when its scene loads, or already on enabling if a handoff asks
 * for it, and holds it until Open fades it out.
 */
using Engine;

namespace OutGame.Boot;

/// <summary>Keeps the title in the dark until it is ready to be seen, so that nothing flashes before it.</summary>
public sealed class TitleCover : Component
{
    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    public void Open(float seconds)
    {
        // The hold ends even if nothing is covered and no fade follows.
        Covers.Watch.Release(this);
        if (Covers.IsCovered)
            Covers.Uncover(TransitionType.Fade, duration: seconds);
    }

    protected override void Enabled()
    {
        Game.Scenes.Loaded += SceneLoaded;
        if (TitleSceneTransitionHandoff.ConsumeStartCovered())
            Close();
    }

    protected override void Disabled() => Game.Scenes.Loaded -= SceneLoaded;

    void SceneLoaded(string name)
    {
        if (name != StartScene.Title)
        {
            // Another scene ends only the hold; the cover itself stays as it is.
            Covers.Watch.Release(this);
            return;
        }
        TitleSceneTransitionHandoff.Clear();
        Close();
    }

    void Close()
    {
        Covers.EnsureFadeCover();
        Covers.Watch.Keep(this, "keep_title_cover");
    }
}
