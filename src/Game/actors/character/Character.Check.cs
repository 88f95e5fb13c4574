/*
 * Checks a character's template for one named child and a set of components, handing each gap to
 * the ContentCheck as a separate mistake.
 */
using Audio.SFX;
using Engine;

/// <summary>What the template of every character must have: nobody asks in play whether it is there.</summary>
public abstract partial class Character : IChecksTemplate
{
    /// <summary>
    /// An override has to call this one too, or these demands lapse for its type.
    /// </summary>
    public virtual void Check(Template template, ContentCheck check)
    {
        if (!template.Has(SeenPart))
            check.Mistake($"a character needs a child \"{SeenPart}\", which is what is seen of it");
        Need<Sprite>(template, check);
        Need<Animator>(template, check);
        Need<BoxShape>(template, check);
        Need<CharacterAudio>(template, check);
        Need<AttributeSystem>(template, check);
        Need<HealthSystem>(template, check);
        // TryUse and ClearAttackSequence use the attack system without a null test.
        Need<AttackSystem>(template, check);
        Need<ConditionHandler>(template, check);
        Need<CharacterMove>(template, check);
    }

    /// <summary>
    /// The message names T itself: without a BoxShape it reads "it needs a BoxShape".
    /// </summary>
    protected static void Need<T>(Template template, ContentCheck check)
        where T : Component
    {
        if (template.Get<T>() is null)
            check.Mistake($"it needs a {typeof(T).Name}");
    }
}
