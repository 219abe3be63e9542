using System.Collections;
using Stagix;

namespace Varnolo.Sound;

/// <summary>Calls back in each of the next frames, or after a delay, as long as the <see cref="NoiseSet"/> exists. The game doesn't use this.</summary>
internal static class NoiseSetExtensions
{
    extension(NoiseSet noiseSet)
    {
        /// <summary>Calls the callback in every frame, for the given number of frames. Passes the number of the frame, starting with 0 now.</summary>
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
