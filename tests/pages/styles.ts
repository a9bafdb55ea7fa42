// Tests of widgets see them as players do.
import.meta.glob('../../src/{platform,core,widgets,kp,fyn}/**/*.css', { eager: true });
