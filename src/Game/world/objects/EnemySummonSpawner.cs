using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// A mark on the ground out of which a slime comes, unless somebody steps on it first. Until then the room isn't clear.
/// </summary>
public sealed class EnemySummonSpawner : GridCover, ISummonsEnemies
{
    const string Summons = "Summon",
        Dies = "Die";

    public required Animator summonAnimator;

    /// <summary>Lasts as long as the routines of this mark, which also end when it is disabled.</summary>
    Summoning? _summoning;

    Routine? _summon;
    bool _isDying;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _isDying = false;
        _summoning = new Summoning(this);
        _summoning.Room?.RegisterGridCover(this);
        _summon = Run(Co_Summon());
        return true;
    }

    public override void OnCharacterEnter(Character character) => Cancel();

    public override void OnCharacterLeave(Character character) { }

    protected override void Disabled()
    {
        _summoning?.Dispose();
        _summoning = null;
    }

    IEnumerator Co_Summon()
    {
        yield return Co_Play(Summons);
        if (ThisGrid is not { } cell || cell.HasMainObject() || cell.ReservedBy is not null)
        {
            Cancel();
            yield break;
        }
        // The slime is placed before the mark goes, or the room would be clear for a moment.
        _summoning!.PlaceAll(EnemyType.Slime, [cell]); // It lasts as long as this routine.
        Leave();
    }

    void Cancel()
    {
        if (_isDying || !IsActive)
            return;
        _isDying = true;
        _summon?.Stop();
        Run(Co_Die());
    }

    IEnumerator Co_Die()
    {
        var sounds = Object.Need<CharacterAudio>();
        sounds.PlaySummonCancelSound();
        sounds.PlayDeathSound();
        yield return Co_Play(Dies);
        Leave();
    }

    IEnumerator Co_Play(string state)
    {
        summonAnimator.Play(state);
        while (summonAnimator.Progress < 1)
            yield return null;
    }

    void Leave()
    {
        _summoning!.Room?.UnregisterGridCover(this); // Only routines call this.
        GridClear();
        Pool.Return(Object);
    }
}
