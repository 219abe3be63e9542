using System.Collections;
using Stagix;

namespace Varnolo.Sound;

/// <summary>Members of <see cref="NoiseSet"/> that the game doesn't use.</summary>
internal static class NoiseSetExtensions
{
    extension(NoiseSet noiseSet)
    {
        /// <summary>Calls the callback once per frame for the given number of frames, starting now, with an index that starts at 0.</summary>
        public void StartCallMeBack(int frames, NoiseSet.CallMe callMe)
        {
            noiseSet.StartRoutine(CallBack());

            IEnumerator CallBack()
            {
                for (var frame = 0; frame < frames; frame++)
                {
                    callMe(frame);
                    yield return null;
                }
            }
        }

        /// <summary>Calls the callback once, after a delay.</summary>
        public void StartCallMeBackAfter(float seconds, NoiseSet.CallMeAfter callMeAfter)
        {
            noiseSet.StartRoutine(CallBack());

            IEnumerator CallBack()
            {
                yield return Wait.Seconds(seconds);
                callMeAfter();
            }
        }
    }
}
