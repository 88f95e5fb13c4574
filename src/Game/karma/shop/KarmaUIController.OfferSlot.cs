/*
 * Draws one offer of the counter and moves its goods. Show sets pictures, colours and visibility
 * from the offer, while Raise and PopUp animate scale and height. Both animations run under the
 * icon as their key, so each kills the other before it starts. PopUp relies on Show having run for
 * the new offer.
 */
using System.Numerics;
using Engine;

public sealed partial class KarmaUIController
{
    /// <summary>A cushion on the counter, with what lies on it and its price below.</summary>
    public sealed class OfferSlot : Component
    {
        const float RiseSeconds = 0.2f,
            RiseBy = 44,
            PopSeconds = 0.3f;

        public required Button buyButton;
        public required Image icon,
            tag,
            karma;
        public required Text priceText;
        public required Picture tagPicture,
            dearTagPicture;
        public Color priceColor,
            dearPriceColor,
            dearKarmaTint;

        /// <summary>Shown for goods without an icon.</summary>
        public Picture? fallbackIcon;

        public required SceneObject purchaseEffect,
            buyObject,
            ownedMark,
            spiralEffect;

        /// <summary>
        /// The last state asked for, which may be set while the movement is still running.
        /// </summary>
        bool _isRaised;

        public void Show(KarmaOffer offer, bool isAffordable)
        {
            bool isThere = offer.IsThere;
            Object.IsOn = true;
            icon.picture = offer.Entry.icon ?? fallbackIcon;
            icon.Object.IsOn = isThere;
            buyObject.IsOn = isThere;
            purchaseEffect.IsOn = !isThere;
            ownedMark.IsOn = offer.IsOwned;
            buyButton.isPressable = isThere;
            priceText.Value = AnimatedCurrencyDisplay.FormatNumber(offer.Cost);
            tag.picture = isAffordable ? tagPicture : dearTagPicture;
            karma.tint = isAffordable ? Color.White : dearKarmaTint;
            priceText.color = isAffordable ? priceColor : dearPriceColor;
        }

        /// <summary>The offer was bought: the next one, or the tick on its bare cushion, pops up.</summary>
        public void PopUp()
        {
            // Show has already switched the effect on if the cushion is bare, so this picks what
            // is visible now.
            SceneObject shown = purchaseEffect.IsOn ? purchaseEffect : icon.Object;
            Game.Tweens.Kill(icon);
            // The killed tween may have been lowering the icon, which would otherwise hang
            // halfway.
            icon.Object.Need<Box>().Shift = Vector2.Zero;
            Game.Tweens.Run(icon, PopSeconds, part => shown.LocalScale = new(part)).With(Ease.OutBack);
        }

        /// <summary>Raises the goods on the cushion towards the player, or lays them back.</summary>
        public void Raise(bool isRaised, float scale, bool atOnce = false)
        {
            // A repeated call doesn't restart the movement, but atOnce goes through even then, to
            // end a running one.
            if (isRaised == _isRaised && !atOnce)
                return;
            _isRaised = spiralEffect.IsOn = isRaised;
            Game.Tweens.Kill(icon);
            // Starting from the present scale and height lets a movement turn round midway without
            // a jump.
            var box = icon.Object.Need<Box>();
            (float fromScale, float fromHeight) = (icon.Object.LocalScale.X, box.Shift.Y);
            (float toScale, float toHeight) = isRaised ? (scale, RiseBy) : (1, 0);
            if (atOnce)
                Move(1);
            else
                Game.Tweens.Run(icon, RiseSeconds, Move).With(isRaised ? Ease.OutBack : Ease.OutQuad);

            void Move(float part)
            {
                // Halfway from rest to a scale of 1.2, this gives 1.1 and a height of 22. OutBack
                // passes 1 before it settles, so the goods briefly rise above their final height.
                icon.Object.LocalScale = new(float.Lerp(fromScale, toScale, part));
                box.Shift = new Vector2(0, float.Lerp(fromHeight, toHeight, part));
            }
        }
    }
}
