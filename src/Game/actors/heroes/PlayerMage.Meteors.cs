using System.Numerics;
using Audio.SFX;

/// <summary>One meteor falls on each target. Karma for summons makes them stronger, or lets each fall twice.</summary>
public sealed partial class PlayerMage
{
    public const float KarmaDuplicateMageMeteorSpawnDelay = Summoner.SecondsToDuplicate;
    public const int MeteorBreakthroughTargetCount = 3;

    Summoner Meteors => field ??= new(this, this);

    protected override void LetGo(AttackData attack)
    {
        if (attack == breakthrough5Attack)
            FireMageMeteorWithSummonKarma(attack);
        else
            base.LetGo(attack);
    }

    void FireMageMeteorWithSummonKarma(AttackData attack)
    {
        List<Vector3> places = PlacesToStrike(attack);
        // Without a target the bonuses wait for the next cast.
        if (places.Count == 0)
            return;
        List<AttackModifier>? ofThisCast = AttackSystem.InstanceFor(attack).ConsumeOneTimeModifiers();
        // A duplicate has none of the bonuses of the cast.
        foreach (Vector3 target in places)
            Meteors.Bring((strength, isDuplicate) => Drop(attack, target, strength, isDuplicate ? null : ofThisCast));
    }

    void Drop(AttackData attack, Vector3 place, float strength, List<AttackModifier>? bonuses)
    {
        Meteors.Send(attack, strength, place, place, more: bonuses, origin: this);
        Vector2 ground = new(place.X, place.Y);
        Sfx.PlayAt(SfxId.Blessing_Meteor_Spawn, ground);
        After(attack.colliderData.colliderDelayTime, () => Sfx.PlayAt(SfxId.Blessing_Meteor_Land, ground));
    }
}
