/*
 * Checks that attacks are read from JSON with their nested parts, and how one is merged with the
 * area of another. Read plants two small files, slash and wave, and hands back the attacks made
 * from them. Slash refers to wave by name and has no targeting of its own, while wave has both an
 * area and a targeting module, so the merge shows what came from which.
 */
using System.Numerics;
using Xunit;

public sealed class AttackDataTests
{
    [Fact]
    public void An_attack_is_read_with_its_modules()
    {
        using var folder = new PlantedContent(typeof(AttackData).Assembly);
        (AttackData slash, AttackData wave) = Read(folder);
        Assert.Equal(new Vector2Int(3, 1), slash.attackRanges[0].size);
        Assert.Equal(wave, slash.comboSteps[0].eventAttackData);
        // The JSON gives no rate, so 100 is the default.
        Assert.Equal(100, slash.onHitEffects[0].effectRate);
    }

    [Fact]
    public void Karma_gives_a_blow_the_area_of_another_attack_and_leaves_both_as_they_were()
    {
        using var folder = new PlantedContent(typeof(AttackData).Assembly);
        (AttackData slash, AttackData wave) = Read(folder);
        AttackData merged = AttackData.CreateKarmaMeleeAoEMerge(slash, wave);
        // Name, damage and cooldown come from the slash; the rate of 2 that the wave has is
        // dropped.
        Assert.Equal(("slash_KarmaMeleeAoE_Runtime", 1.5f, 0.4f), (merged.Name, merged.damageRate, merged.cooldown));
        Assert.Equal((wave.targetingModule, wave.synergyTags), (merged.targetingModule, merged.synergyTags));
        Assert.True(merged.colliderData.TreatsEntireRangeAsCenter());
        // The slash must still have no targeting and its own tag, so the merge may not write into
        // it.
        Assert.Equal((null, AttackSynergyTag.Projectile), (slash.targetingModule, slash.synergyTags));
        // Without a second attack there is nothing to merge, and the result is null.
        Assert.Null(AttackData.CreateKarmaMeleeAoEMerge(slash, null));
    }

    /// <summary>
    /// Only a custom shape with a side of one cell counts: 3 by 1 does, 2 by 2 is too wide, and a
    /// box does not even at 1 by 1.
    /// </summary>
    [Theory]
    [InlineData(ColliderShapeType.Custom, 3, 1, true)]
    [InlineData(ColliderShapeType.Custom, 2, 2, false)]
    [InlineData(ColliderShapeType.Box, 1, 1, false)]
    public void A_strip_of_one_cell_is_all_centre(ColliderShapeType shape, float width, float height, bool expected) =>
        Assert.Equal(
            expected,
            new ColliderData
            {
                colliderShape = shape,
                customShapeSize = new Vector2(width, height),
            }.TreatsEntireRangeAsCenter()
        );

    static (AttackData Slash, AttackData Wave) Read(PlantedContent folder)
    {
        Content content = folder
            .With(
                "attacks/slash.json",
                """
                { "damageRate": 1.5, "cooldown": 0.4, "synergyTags": "Projectile",
                  "attackRanges": [{ "type": "WorldCross", "size": "3 1" }],
                  "onHitEffects": [{ "effectData": { "kind": "Nudge" }, "triggerType": "OnCriticalHit" }],
                  "comboSteps": [{ "timingIndex": 2, "eventAttackData": "wave" }] }
                """
            )
            .With(
                "attacks/wave.json",
                """
                { "damageRate": 2, "synergyTags": ["Area", "Summon"],
                  "colliderData": { "colliderShape": "Custom", "customShapeSize": "3 1" },
                  "targetingModule": { "kind": "Self" } }
                """
            )
            .Read();
        // Stops here if anything could not be read, before a test trips over a half-filled attack.
        Assert.Empty(content.Mistakes);
        return (content.Get<AttackData>("slash"), content.Get<AttackData>("wave"));
    }

    /// <summary>
    /// The JSON names this class as its kind, so both must be renamed together. It does nothing, as
    /// only its reading matters.
    /// </summary>
    public sealed class Nudge : BaseEffectModule
    {
        public override void Execute(EffectContext context) { }
    }

    /// <summary>
    /// Named by the JSON of the wave in the same way; finding no targets is enough, since no attack
    /// is carried out.
    /// </summary>
    public sealed class Self : BaseTargetingModule
    {
        public override TargetingResult? FindTargets(TargetingContext context) => null;
    }
}
