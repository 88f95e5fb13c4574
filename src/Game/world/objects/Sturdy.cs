using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Lets a thing that can't be broken react to blows and clicks: it rocks, with a dull knock and a shield.
/// </summary>
public sealed class Sturdy : Component
{
    const float Degrees = 7,
        Seconds = 0.3f,
        Swings = 1.5f;

    const string Words = "UI_Unbreakable";
    const int TimesTold = 3;

    public required Template answer;

    Routine? _rocking;

    public void Knock()
    {
        if (_rocking is { HasEnded: false })
            return;
        Sfx.PlayAt(SfxId.World_Wall_Hit, Object.Position);
        Pool.Get(answer, Object.Position);
        _rocking = Run(Co_Rock(Object.NeedInChildren<Sprite>().Object));
    }

    /// <summary>
    /// As <see cref="Knock"/>, for a player who means this thing and not a foe beside it. In a run, where so much else
    /// breaks, he also reads it the first few times.
    /// </summary>
    public void Refuse()
    {
        Knock();
        if (SaveLoadDataManager.Instance.CurrentStage == StageType.Camp || ToldBefore.Times(Words) >= TimesTold)
            return;
        ToldBefore.Keep(Words);
        InGameMessageManager.Instance.ShowLocalizedMessage(Words, Object, InGameMessageManager.Warning);
    }

    IEnumerator Co_Rock(SceneObject picture)
    {
        try
        {
            for (double start = Clock.Time; !Clock.IsOver(start + Seconds); )
            {
                float part = (float)(Clock.Time - start) / Seconds;
                picture.LocalAngle = Degrees * (1 - part) * MathF.Sin(part * Swings * MathF.Tau);
                yield return null;
            }
        }
        finally
        {
            picture.LocalAngle = 0;
        }
    }
}
