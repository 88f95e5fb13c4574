using System.Numerics;
using Engine;

/// <summary>
/// Lets the cards of a section rise into their places, one after the other, when the shop opens or turns to their page.
/// </summary>
public sealed class ShopSectionReveal : Component
{
    const float RiseSeconds = 0.22f,
        StepSeconds = 0.035f,
        LongestDelaySeconds = 0.14f,
        LeastAlpha = 0.6f,
        Rise = 36;

    /// <summary>How many cards have risen so far. Each waits a little longer than the one before.</summary>
    int _shown;

    public void Play()
    {
        _shown = 0;
        foreach (SceneObject card in Object.Children)
            Raise(card);
    }

    /// <summary>Raises one card after those before it, also when it was made later.</summary>
    public void Raise(SceneObject card)
    {
        if (!card.IsOn)
            return;
        Box box = card.Need<Box>();
        Group group = card.Get<Group>() ?? card.Add(new Group());
        Game.Tweens.Kill(box);
        Move(0);
        Game.Tweens.Run(box, RiseSeconds, Move)
            .With(Ease.OutCubic)
            .After(Math.Min(_shown++ * StepSeconds, LongestDelaySeconds))
            .InRealTime();

        void Move(float part)
        {
            group.alpha = float.Lerp(LeastAlpha, 1, part);
            box.Shift = new Vector2(0, -Rise * (1 - part));
        }
    }

    /// <summary>Puts the cards into their places for the next time.</summary>
    protected override void Disabled()
    {
        foreach (SceneObject card in Object.Children)
        {
            Box box = card.Need<Box>();
            Game.Tweens.Kill(box);
            box.Shift = Vector2.Zero;
            card.Get<Group>()?.alpha = 1;
        }
    }
}
