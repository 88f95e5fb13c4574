using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The blast of a bomb. The game's manager runs it, since the rock itself is gone by then.</summary>
static class MineBlast
{
    const float FuseSeconds = 0.1f,
        LongestPauseInChain = 0.4f,
        PitchStep = 0.07f,
        HighestPitch = 2;

    public static void Light(MineWallFeature bomb, HiddenMineRockGenerator field)
    {
        bool isCross = Game.Of<IChance>().NextDouble() < 0.5;
        GameManager.Instance.Run(
            Co_Burst(
                field,
                bomb.Cell,
                bomb.Object.Position,
                isCross,
                (isCross ? bomb.crossBlast : bomb.squareBlast)!, // Only plain rocks have none.
                bomb.bang
            )
        );
    }

    static IEnumerator Co_Burst(
        Ref<HiddenMineRockGenerator> field,
        Vector2Int cell,
        Vector2 place,
        bool isCross,
        Template look,
        SoundClip? bang
    )
    {
        yield return Wait.RealSeconds(FuseSeconds);
        Pool.Get(look, place);
        Game.Own<Chain>().Sound(place, bang);
        if (field.Now is not { } rocks)
            yield break;
        if (isCross)
            rocks.BreakRocksInCross5(cell);
        else
            rocks.BreakRocksInSquare3x3(cell);
    }

    /// <summary>Bombs that set off each other sound like a string of crackers, each a little higher.</summary>
    sealed class Chain
    {
        double _last = double.MinValue;
        int _count;

        public void Sound(Vector2 place, SoundClip? bang)
        {
            double now = Game.Current.Clock.RealTime;
            _count = now - _last < LongestPauseInChain ? _count + 1 : 0;
            _last = now;
            Sfx.PlayClipAt(bang, place, spatialBlend: 0.6f, pitch: Math.Min(HighestPitch, 1 + _count * PitchStep));
        }
    }
}
