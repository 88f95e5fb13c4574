using System.Collections;
using Engine;

/// <summary>One place slides out of the picture, and the chosen one comes in from the other side.</summary>
static class PlaceSlide
{
    const float Seconds = 0.35f;

    /// <param name="away">How far the road slides to the left. Below 0, it slides to the right.</param>
    /// <param name="change">Called while nothing is seen.</param>
    /// <param name="moving">Called with how much of the place is out of the picture, from 0 to 1.</param>
    public static IEnumerator Co_Change(Box road, float away, Action change, Action<float>? moving = null)
    {
        Tweens tweens = road.Game.Tweens;
        try
        {
            yield return Slide(0, 1).With(Ease.InCubic);
            change();
            yield return Slide(-1, 0).With(Ease.OutCubic);
        }
        finally
        {
            // If the screen closes or another place is chosen during the slide, the next one must begin in the middle.
            tweens.Kill(road);
            Move(0);
        }

        Tween Slide(float from, float to) =>
            tweens.Run(road, Seconds / 2, part => Move(float.Lerp(from, to, part))).InRealTime();

        void Move(float part)
        {
            road.Shift = new(-away * part, 0);
            moving?.Invoke(MathF.Abs(part));
        }
    }
}
